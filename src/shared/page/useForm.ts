import { reactive, ref, shallowRef, toRaw, type Ref } from 'vue'
import { deepClone } from '@/domain/records'
import { keepsTyped } from '@/navigation/unsaved'
import { cameFirst, hasArrived, same, whole, type Merge, type Merges } from './merges'

/** What has gone out of a form, by field: as it was before, and as it was sent. */
export type WentOut = Readonly<Record<string, readonly [before: unknown, sent: unknown]>>
/**
 * What became of a change that had no reply. `stored`: the server has it, and nothing on the page is unsaved. `notStored`: what the
 * fields show has yet to be saved. Where they show what the server has, it may be `wasLost`, or somebody has `changed` it since.
 */
export type Fate = 'stored' | 'notStored' | 'wasLost' | 'changed'

/** What a save has to know of a form, whatever its fields are. */
export interface SavedForm {
  /**
   * Its values go out now, and from now on they are what it knows: what the user touches after that is his, also when he types the
   * old value again. Call `taken` once the server has them; without that the form knows the former ones, too.
   */
  goesOut(): { out: WentOut; taken: () => void }
  /** Judges what went out without a reply, also out of an earlier form, by what the last `take` says of it. New with each. */
  fateOf: Readonly<Ref<((out: WentOut) => Fate | undefined) | undefined>>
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

  /** Lays what the user has changed over what came. */
  function merge(came: Partial<Fields>) {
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
    for (const name of names) if (now[name] !== toRaw(values)[name]) values[name] = deepClone(now[name])
    Object.assign(known, newest)
    Object.assign(sent, over)
  }

  /** What became of `out`, by those of its fields that have just come. */
  function judge(out: WentOut, came: Partial<Fields>): Fate | undefined {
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
  const fateOf = shallowRef<(out: WentOut) => Fate | undefined>()

  return {
    values,
    isTakenBack,
    fateOf,
    take(came: Partial<Fields>) {
      merge(came)
      fateOf.value = out => judge(out, came)
    },
    goesOut() {
      const now = deepClone(toRaw(values))
      const touched = (Object.keys(now) as (keyof Fields)[]).filter(isTouched)
      const out: Record<string, readonly [unknown, unknown]> = {}
      for (const name of touched) {
        // A value that is known again may have to replace what went out before it.
        const isBack = !differs(name, now[name], known[name])
        out[name as string] = [(isBack ? sent : known)[name], now[name]]
        if (!isBack) sent[name] = now[name]
      }
      return {
        out,
        taken() {
          for (const name of touched) sent[name] = known[name] = now[name] // others may have been read meanwhile
        },
      }
    },
    /** The fields show again what the server has, as far as anybody knows. */
    drop: () => void Object.assign(values, deepClone(Object.assign(sent, known))),
    /** Whether the user has changed a field, or one of them all. */
    isTouched: (name?: keyof Fields): boolean =>
      name === undefined ? (Object.keys(values) as (keyof Fields)[]).some(isTouched) : isTouched(name),
  }
}
