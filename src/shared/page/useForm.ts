import { reactive, ref, shallowRef, toRaw, type Ref } from 'vue'
import { deepClone, picked } from '@/domain/records'
import { trackUnsaved } from '@/navigation/unsaved'
import { hasArrived, preferTheirs, same, whole, type Merge, type Merges } from './merges'

/** The fields that a save changes: the server's values before it, and the user's. */
export interface SentChange {
  before: Readonly<Record<string, unknown>>
  mine: Readonly<Record<string, unknown>>
}
/**
 * The outcome of a save without a reply, judged by the data loaded since. `notStored`: the form has changes that the server lacks.
 * `wasLost`: the server has the old value, and so has the form, for example because the user has reopened the page. `changed`: the
 * server has a third value, which the form now shows.
 */
export type SentOutcome = 'stored' | 'notStored' | 'wasLost' | 'changed'

/** The part of a `useForm` that a save uses. */
export interface SavedForm {
  /** Marks the user's changes as sent. Call `confirmSent` once the server has accepted them. */
  markSent(): SentChange
  confirmSent(): void
  /** The fields that the last `take` received. */
  loaded: Readonly<Ref<object>>
  /**
   * The outcome of a save, even one that was sent before the user reopened the page. Undefined if the last `take` received none of
   * the sent fields.
   */
  outcomeOf(change: SentChange): SentOutcome | undefined
  /** Whether the last `take` has discarded a change of the user's. */
  hasConflict: Readonly<Ref<boolean>>
}

/** See `useForm`. */
export type FieldGroups<Fields> = readonly (readonly [keyof Fields, ...(keyof Fields)[]])[]

/**
 * The state of a form. Bind inputs to `values`, and pass loaded fields to `take`: it merges them with the user's changes, field by
 * field. A field that he changes in parts needs a merge from `merges.ts`.
 *
 * `fieldGroups`: fields that belong together, such as a bank card's number, city and branch. If the user has changed the first one,
 * his whole group stays. If only a colleague has, the colleague's group replaces it. List a group before any smaller one within it.
 *
 * Pass the whole form to `useEditor({ form })` or `useSave({ form })`.
 */
export function useForm<Fields extends object>(
  blank: Fields,
  merges: Merges<Fields> = {},
  fieldGroups: FieldGroups<Fields> = [],
) {
  type Name = keyof Fields & string
  type Value = Fields[Name]
  const values = reactive(deepClone(blank)) as Fields
  /** The server's values, as last loaded or saved. */
  const base: Fields = deepClone(blank)
  const nothing: SentChange = { before: {}, mine: {} }
  /** The last sent change, until it is confirmed. The server may have stored it. */
  let sent = nothing
  const loaded = shallowRef<object>({})
  const hasConflict = ref(false)

  const merged = (
    name: Name,
    mine: Value,
    before: Value,
    theirs: Value,
    onConflict = () => {},
    merge = merges[name],
  ) => (same(mine, before) ? theirs : ((merge ?? whole) as Merge<Value>)(mine, before, theirs, onConflict))
  /** Whether two values differ in effect: a merge may ignore the order of ids, for example. */
  const differs = (name: Name, mine: Value, before: Value) => !same(merged(name, mine, before, before), before)
  const isTouched = (name: Name) => differs(name, toRaw(values)[name], base[name])
  const touched = () => (Object.keys(values) as Name[]).filter(isTouched)
  trackUnsaved(() => touched().length > 0)
  /** Whether the server has stored a sent field, perhaps with small changes, such as a trimmed text. */
  function isStored(name: Name, change: SentChange, theirs: Value): boolean {
    const [mine, before] = [change.mine[name], change.before[name]] as [Value, Value]
    return !differs(name, merged(name, mine, before, theirs), theirs) || hasArrived(mine, before, theirs)
  }

  return {
    values,
    hasConflict,
    loaded,
    take(came: Partial<Fields>) {
      const names = Object.keys(came) as Name[]
      const theirs = { ...base, ...deepClone(came) }
      // A sent value that the server has stored becomes the base. If the user has put back the old value since, that is a new
      // change.
      for (const name of names)
        if (name in sent.mine && isStored(name, sent, theirs[name])) base[name] = sent.mine[name] as Value

      hasConflict.value = false
      const mine = { ...toRaw(values) }
      /** Whether a group's first field differs from the base. */
      const isOther = (fields: Fields, [first]: FieldGroups<Fields>[number]) => !same(fields[first], base[first])
      for (const name of names) {
        const group = fieldGroups.find(one => one.includes(name) && (isOther(mine, one) || isOther(theirs, one)))
        if (group && isOther(mine, group)) continue
        const onConflict = () => (hasConflict.value = true)
        const now = merged(name, mine[name], base[name], theirs[name], onConflict, group && preferTheirs)
        if (now !== mine[name]) values[name] = deepClone(now)
      }
      Object.assign(base, theirs)
      loaded.value = came
    },
    markSent() {
      const names = touched()
      return (sent = { before: picked(base, names), mine: deepClone(picked(toRaw(values), names)) })
    },
    confirmSent() {
      Object.assign(base, sent.mine)
      sent = nothing
    },
    outcomeOf(change: SentChange) {
      const isLoaded = (name: Name) => name in loaded.value
      const names = (Object.keys(change.mine) as Name[]).filter(isLoaded)
      if (!names.length) return undefined
      // A sent field that the server never returns, such as a confirmation code, counts as saved if the other sent fields are.
      if (touched().some(name => isLoaded(name) || !(name in change.mine))) return 'notStored'
      const missing = names.filter(name => !isStored(name, change, base[name]))
      if (!missing.length) return 'stored'
      return missing.some(name => !differs(name, base[name], change.before[name] as Value)) ? 'wasLost' : 'changed'
    },
    discardChanges() {
      sent = nothing
      Object.assign(values, deepClone(base))
    },
    /** Whether the user has changed this field, or any. */
    isTouched: (name?: Name): boolean => (name === undefined ? touched().length > 0 : isTouched(name)),
  }
}
