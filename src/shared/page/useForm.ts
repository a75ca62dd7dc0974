import { reactive, ref, shallowRef, toRaw, type Ref } from 'vue'
import { deepClone } from '@/domain/records'
import { keepsTyped } from '@/navigation/unsaved'
import { cameFirst, hasArrived, same, whole, type Merge, type Merges } from './merges'

/** What a save has to know of a form, whatever its fields are. */
export interface SavedForm {
  /**
   * Its values go out now, and from now on they are what it knows: what the user touches after that is his, also when he types the
   * old value again. Run what this gives back once the server has taken them, or when no reply came and nobody knows; without that
   * it knows the former ones, too.
   */
  goesOut(): (isTaken: boolean) => void
  /** Nobody knew whether the server had taken what went out: by now it holds what the form shows of that, or doesn't. New each time it is read. */
  fate: Readonly<Ref<{ isStored: boolean } | undefined>>
  /** The last `take` has taken back what the user had changed. A save asks him to look at it first. */
  isTakenBack: Readonly<Ref<boolean>>
}

/** Fields that are one thing, the one that tells it from others first. */
export type Things<Fields> = readonly (readonly [keyof Fields, ...(keyof Fields)[]])[]

/**
 * What a form holds. The fields come and go in `values`; what the page knows or has read is handed in by `take`, and leaves
 * alone what the user has changed since. A field is as small as what he changes at once; `merges` names those that aren't.
 * `things` names fields that are one thing, the one that tells it from others first, such as the number of a card: when two people
 * want another one, one of the two stands with all its fields. A thing within another one is named after it.
 * Whoever saves it is given the whole form: `useEditor({ form })`, `useSave({ form })`.
 */
export function useForm<Fields extends object>(
  blank: Fields,
  merges: Merges<Fields> = {},
  things: Things<Fields> = [],
) {
  const values = reactive(deepClone(blank)) as Fields
  /** What the server holds, as far as anybody knows. */
  const known: Fields = deepClone(blank)
  /** The same with what went out last on top, of which nobody knows whether it was taken. */
  const sent: Fields = { ...known }
  type Value = Fields[keyof Fields]
  const merged = (
    name: keyof Fields,
    mine: Value,
    before: Value,
    came: Value,
    takeBack = () => {},
    merge = merges[name],
  ) => (same(mine, before) ? came : ((merge ?? whole) as Merge<Value>)(mine, before, came, takeBack))
  const differs = (name: keyof Fields, mine: Value, before: Value) => !same(merged(name, mine, before, before), before)
  const isTouched = (name: keyof Fields) =>
    differs(name, toRaw(values)[name], sent[name]) || differs(name, sent[name], known[name])
  keepsTyped(() => (Object.keys(values) as (keyof Fields)[]).some(isTouched))
  const isTakenBack = ref(false)
  /** Fields that went out without a reply. */
  const inDoubt = new Set<keyof Fields>()
  const fate = shallowRef<{ isStored: boolean }>()

  return {
    values,
    isTakenBack,
    fate,
    take(came: Partial<Fields>) {
      isTakenBack.value = false
      const takeBack = () => (isTakenBack.value = true)
      const names = Object.keys(came) as (keyof Fields)[]
      /** These fields as they are with what was made of them since `before` on top of what came. */
      function onTop(mine: Fields, before: Fields, newer: Fields): Fields {
        const now = { ...mine }
        const isOther = (fields: Fields, [first]: Things<Fields>[number]) => !same(fields[first], before[first])
        for (const name of names) {
          const thing = things.find(one => one.includes(name) && (isOther(mine, one) || isOther(newer, one)))
          if (thing && isOther(mine, thing)) continue
          now[name] = merged(name, mine[name], before[name], newer[name], takeBack, thing && cameFirst)
        }
        return now
      }
      const newest = { ...known, ...deepClone(came) }
      const over = onTop(sent, known, newest)
      const now = onTop(toRaw(values), sent, over)
      const doubted = names.filter(name => inDoubt.has(name))
      const isAsSent = (name: keyof Fields) => same(toRaw(values)[name], sent[name])
      const isStored = doubted.every(
        name =>
          !differs(name, now[name], newest[name]) ||
          (isAsSent(name) && hasArrived(sent[name], known[name], newest[name])),
      )
      for (const name of names) if (now[name] !== toRaw(values)[name]) values[name] = deepClone(now[name])
      Object.assign(known, newest)
      Object.assign(sent, over)
      if (!doubted.length) return
      if (isStored) inDoubt.clear()
      fate.value = { isStored }
    },
    goesOut() {
      const now = deepClone(toRaw(values))
      const touched = (Object.keys(now) as (keyof Fields)[]).filter(isTouched)
      // A value that is known again may have to replace what went out before it.
      for (const name of touched) if (differs(name, now[name], known[name])) sent[name] = now[name]
      return (isTaken: boolean) => {
        for (const name of touched) {
          if (isTaken) sent[name] = known[name] = now[name] // others may have been read meanwhile
          inDoubt[isTaken ? 'delete' : 'add'](name)
        }
      }
    },
    /** Whether the user has changed a field, or one of them all. */
    isTouched: (name?: keyof Fields): boolean =>
      name === undefined ? (Object.keys(values) as (keyof Fields)[]).some(isTouched) : isTouched(name),
  }
}
