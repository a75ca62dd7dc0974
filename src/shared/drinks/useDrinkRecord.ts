import { toRaw } from 'vue'
import type { Answer } from '@/api/operation'
import { deepClone, picked } from '@/domain/records'
import { same } from '@/shared/page/merges'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import type { May } from '@/shared/page/useSave'
import { fitTogether } from './amounts'
import { newDrink, type Drink, type DrinkLane } from './drink'
import type { Editor } from './editors'
import { drinkMerges } from './merges'
import { withLaneNumbers } from './stored/laneNumbers'

interface Source<Lane, Stored> {
  lanes: () => Promise<Answer<Lane[]>>
  laneOf: (lane: Lane) => DrinkLane
  /** Missing for a new drink. */
  stored?: (() => Promise<Answer<Stored>>) | false
  read: (drink: Drink, stored: Stored) => void
  may?: May
}

/** The parts that depend on one another. */
const dependentParts = ['recipe', 'plainCoffee', 'addOns', 'temperature', 'sweetness'] as const

/** Loads a drink and its lanes into an editor, and saves it. */
export function useDrinkRecord<Lane, Stored>(
  editor: Editor,
  { lanes, laneOf, stored, read, may }: Source<Lane, Stored>,
) {
  const form = useForm(newDrink(editor, []), drinkMerges)
  /** Merges a loaded drink into the form, and repairs dependent parts that two people have changed. */
  function take(came: Partial<Drink>) {
    const mine = deepClone(picked(toRaw(form.values), dependentParts))
    form.take(came)
    const isMixed =
      dependentParts.some(part => form.isTouched(part)) && !same(mine, picked(form.values, dependentParts))
    if (isMixed) fitTogether(form.values)
  }

  async function load(): Promise<Answer<Drink>> {
    const [laneReply, storedReply] = await Promise.all([lanes(), stored ? stored() : undefined])
    if (!laneReply.ok) return laneReply
    if (storedReply && !storedReply.ok) return storedReply
    try {
      const value = newDrink(editor, laneReply.value.map(laneOf))
      if (storedReply) read(value, withLaneNumbers(storedReply.value))
      return { ...laneReply, value }
    } catch {
      return { ok: false, msg: '', body: storedReply?.body, lost: 'failed' } // a drink of the wrong shape counts as not loaded
    }
  }
  const { value, readAfterFault, scroll, foot, faults, save } = useEditor({
    form: { ...form, take },
    load,
    fill: drink => drink,
    called: () => form.values.goods.title,
    may,
  })
  return { drink: form.values, stored: stored ? value : undefined, readAfterFault, scroll, foot, faults, save }
}
export type DrinkRecord = ReturnType<typeof useDrinkRecord>
