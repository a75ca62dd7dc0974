import { reactive, toRaw } from 'vue'
import { deepClone } from '@/domain/records'

const same = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * What a form holds. The fields come and go in `values`; what the page knows or has read is handed in by `take`, and leaves
 * alone what the user has changed since.
 */
export function useForm<Fields extends object>(blank: Fields) {
  const values = reactive(deepClone(blank)) as Fields
  const known: Fields = deepClone(blank)
  const isTouched = (name: keyof Fields) => !same(toRaw(values)[name], known[name])

  return {
    values,
    take(came: Partial<Fields>) {
      for (const name of Object.keys(came) as (keyof Fields)[]) {
        const value = came[name] as Fields[keyof Fields]
        if (!isTouched(name)) values[name] = deepClone(value)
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
