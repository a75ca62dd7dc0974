import { reactive, ref, toRaw } from 'vue'
import { deepClone } from '@/domain/records'
import { same, whole, type Merge, type Merges } from './merges'

/**
 * What a form holds. The fields come and go in `values`; what the page knows or has read is handed in by `take`, and leaves
 * alone what the user has changed since. A field is as small as what he changes at once; `merges` names those that aren't.
 */
export function useForm<Fields extends object>(blank: Fields, merges: Merges<Fields> = {}) {
  const values = reactive(deepClone(blank)) as Fields
  const known: Fields = deepClone(blank)
  type Value = Fields[keyof Fields]
  const merged = (name: keyof Fields, came: Value, takeBack = () => {}): Value =>
    ((merges[name] ?? whole) as Merge<Value>)(toRaw(values)[name], known[name], came, takeBack)
  const isTouched = (name: keyof Fields) => !same(merged(name, known[name]), known[name])
  const isTakenBack = ref(false)

  return {
    values,
    /** The last `take` has taken back what the user had changed. A save asks him to look at it first. */
    isTakenBack,
    take(came: Partial<Fields>) {
      isTakenBack.value = false
      for (const name of Object.keys(came) as (keyof Fields)[]) {
        const value = came[name] as Value
        const now = merged(name, value, () => (isTakenBack.value = true))
        if (now !== toRaw(values)[name]) values[name] = deepClone(now)
        known[name] = deepClone(value)
      }
    },
    /** Takes back what the user has changed in these fields. */
    undo(...names: (keyof Fields)[]) {
      for (const name of names) values[name] = deepClone(known[name])
    },
    /** Whether the user has changed a field, or one of them all. */
    isTouched: (name?: keyof Fields): boolean =>
      name === undefined ? (Object.keys(values) as (keyof Fields)[]).some(isTouched) : isTouched(name),
  }
}
