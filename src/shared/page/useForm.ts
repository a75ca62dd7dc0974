import { reactive, ref, shallowRef, toRaw, type Ref } from 'vue'
import { deepClone } from '@/domain/records'
import { trackUnsaved } from '@/navigation/unsaved'
import { hasArrived, preferTheirs, same, whole, type Merge, type Merges } from './merges'

/** Changes that a form has sent, by field. */
export type SentChanges = Readonly<Record<string, readonly [before: unknown, sent: unknown]>>
/**
 * What became of a change without a reply. `stored`: the server has it, and nothing on the page is unsaved. `notStored`: the
 * fields still have to be saved. `wasLost`, `changed`: they show what the server has, since the change was lost or overwritten.
 */
export type SentOutcome = 'stored' | 'notStored' | 'wasLost' | 'changed'

/** What a save has to know about a form. */
export interface SavedForm {
  /**
   * Marks the current values as sent. They are the new base: a later edit counts as a change, even back to the old value. Call
   * `confirmSent` once the server has accepted them; until then the form remembers the old base, too.
   */
  markSent(): { out: SentChanges; confirmSent: () => void }
  /**
   * Tells what became of sent changes, even those of an earlier form, by what the last `take` has loaded. Replaced by each `take`.
   */
  outcomeOf: Readonly<Ref<((out: SentChanges) => SentOutcome | undefined) | undefined>>
  /** The last `take` has discarded a change of the user's. A save asks him to review it first. */
  hasConflict: Readonly<Ref<boolean>>
}

/** Groups of fields that belong together, the identifying one first. */
export type Things<Fields> = readonly (readonly [keyof Fields, ...(keyof Fields)[]])[]

/**
 * The state of a form. Bind inputs to `values`, and pass what was loaded to `take`: it merges that with the user's changes, field
 * by field. Make a field as small as what he changes at once; for larger ones, `merges` says how.
 *
 * `things` groups fields that belong together, the identifying one first, such as a card's number. If two people change that one,
 * one of them wins with all its fields. List a group within another one after it.
 *
 * Pass the whole form to whatever saves it: `useEditor({ form })`, `useSave({ form })`.
 */
export function useForm<Fields extends object>(
  blank: Fields,
  merges: Merges<Fields> = {},
  things: Things<Fields> = [],
) {
  const values = reactive(deepClone(blank)) as Fields
  /** The server's values, as far as known. */
  const known: Fields = deepClone(blank)
  /** The same with what was sent and not confirmed on top. */
  const sent: Fields = { ...known }
  type Value = Fields[keyof Fields]
  const merged = (
    name: keyof Fields,
    mine: Value,
    base: Value,
    theirs: Value,
    onConflict = () => {},
    merge = merges[name],
  ) => (same(mine, base) ? theirs : ((merge ?? whole) as Merge<Value>)(mine, base, theirs, onConflict))
  const differs = (name: keyof Fields, mine: Value, before: Value) => !same(merged(name, mine, before, before), before)
  const isTouched = (name: keyof Fields) =>
    differs(name, toRaw(values)[name], sent[name]) || differs(name, sent[name], known[name])
  trackUnsaved(() => (Object.keys(values) as (keyof Fields)[]).some(isTouched))
  const hasConflict = ref(false)

  /** Merges the user's changes into what was loaded. */
  function merge(came: Partial<Fields>) {
    hasConflict.value = false
    const onConflict = () => (hasConflict.value = true)
    const names = Object.keys(came) as (keyof Fields)[]
    /** Merges what has changed from `before` to `mine` into `newer`. */
    function onTop(mine: Fields, before: Fields, newer: Fields): Fields {
      const now = { ...mine }
      const isOther = (fields: Fields, [first]: Things<Fields>[number]) => !same(fields[first], before[first])
      for (const name of names) {
        const thing = things.find(one => one.includes(name) && (isOther(mine, one) || isOther(newer, one)))
        if (thing && isOther(mine, thing)) continue
        now[name] = merged(name, mine[name], before[name], newer[name], onConflict, thing && preferTheirs)
      }
      return now
    }
    const newest = { ...known, ...deepClone(came) }
    const over = onTop(sent, known, newest)
    const now = onTop(toRaw(values), sent, over)
    for (const name of names) if (now[name] !== toRaw(values)[name]) values[name] = deepClone(now[name])
    Object.assign(known, newest)
    Object.assign(sent, over)
  }

  /** Tells what became of `out`, by those of its fields that were just loaded. */
  function judge(out: SentChanges, came: Partial<Fields>): SentOutcome | undefined {
    const isOut = (name: keyof Fields) => Object.hasOwn(out, name)
    const partsOf = (name: keyof Fields) => out[name as string] as readonly [Value, Value]
    const isThere = (name: keyof Fields) => {
      const [[before, mine], now] = [partsOf(name), known[name]]
      return !differs(name, merged(name, mine, before, now), now) || hasArrived(mine, before, now)
    }
    const isAsBefore = (name: keyof Fields) => !isThere(name) && !differs(name, known[name], partsOf(name)[0])
    const isSaved = (name: keyof Fields) => {
      const shown = toRaw(values)[name]
      return !differs(name, shown, known[name]) || (isOut(name) && same(shown, partsOf(name)[1]) && isThere(name))
    }
    const names = (Object.keys(came) as (keyof Fields)[]).filter(isOut)
    if (!names.length) return undefined
    if (!names.every(isSaved)) return 'notStored'
    if (names.some(isAsBefore)) return 'wasLost'
    if (!names.some(isThere)) return 'changed'
    const others = (Object.keys(values) as (keyof Fields)[]).filter(name => !isOut(name))
    return others.every(isSaved) ? 'stored' : 'notStored'
  }
  const outcomeOf = shallowRef<(out: SentChanges) => SentOutcome | undefined>()

  return {
    values,
    hasConflict,
    outcomeOf,
    take(came: Partial<Fields>) {
      merge(came)
      outcomeOf.value = out => judge(out, came)
    },
    markSent() {
      const now = deepClone(toRaw(values))
      const touched = (Object.keys(now) as (keyof Fields)[]).filter(isTouched)
      const out: Record<string, readonly [unknown, unknown]> = {}
      for (const name of touched) {
        // A value changed back to the known one may have to overwrite what was sent in between.
        const isBack = !differs(name, now[name], known[name])
        out[name as string] = [(isBack ? sent : known)[name], now[name]]
        if (!isBack) sent[name] = now[name]
      }
      return {
        out,
        confirmSent() {
          for (const name of touched) sent[name] = known[name] = now[name] // others may have been loaded meanwhile
        },
      }
    },
    /** Discards the user's changes. */
    drop: () => void Object.assign(values, deepClone(Object.assign(sent, known))),
    /** Whether the user has changed this field, or any. */
    isTouched: (name?: keyof Fields): boolean =>
      name === undefined ? (Object.keys(values) as (keyof Fields)[]).some(isTouched) : isTouched(name),
  }
}
