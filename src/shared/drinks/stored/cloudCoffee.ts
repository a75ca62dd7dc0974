// Coffees of the platform's plans. The server sends them with the titles of the goods, and with each amount also in ml.
import type { CoffeeDrinkSettings } from '@/api/recipes'
import { cupsOf } from '../editors'
import type { Drink, DrinkLane, Level } from '../drink'
import { partsOf } from './parts'
import { readPlanCoffee } from './planCoffee'
import { shownLane } from './cloudMilkTea'

/** The ml in the reply. If they are missing, the editor calculates them. */
const mlIn = (size: unknown) => (size === undefined ? undefined : Number(size) || 0)

type StoredLevels = NonNullable<CoffeeDrinkSettings['temp_big']>
/** An entry's `type` is the number of its level. */
function showLevels(levels: Level[], big: StoredLevels = [], small: StoredLevels = []): void {
  for (const level of levels) level.amount = level.small = 0
  for (const [n, { time, size, type }] of big.entries()) {
    const level = levels[type ?? n]
    if (!level) continue
    level.amount = Number(time) || 0
    level.ml = mlIn(size)
    level.small = Number(small[n]?.time) || 0
    level.smallMl = mlIn(small[n]?.size)
  }
}

/** Reads a coffee of the platform's plans into a new drink. */
export function readCloudCoffee(drink: Drink, settings: CoffeeDrinkSettings): void {
  const { editor, recipe, temperature, sweetness, making } = drink
  const stored = partsOf(settings)
  const steps = making.order
  readPlanCoffee(drink, settings)
  for (const cup of cupsOf(editor)) {
    const rows = recipe[cup]
    const of = <Entry extends { channel_name: string }>(entries: Entry[] | undefined, lane: string) =>
      entries?.find(({ channel_name }) => channel_name === lane)
    recipe[cup] = (stored[cup] ?? []).map(({ channel_name, goods_title, time, size }) => {
      const row = rows.find(({ lane }) => lane.name === channel_name)
      const water = of(stored[`${cup}_water`], channel_name)
      const foamed = of(stored[`${cup}_foam`], channel_name)
      const lane: DrinkLane = {
        ...shownLane(channel_name, goods_title ?? row?.lane.title, { goods: 1 }),
        water: water?.size === undefined ? (row?.lane.water ?? 0) : Number(water.size) / Number(water.time) || 0,
      }
      return {
        lane,
        amount: row?.amount ?? (Number(time) || 0),
        volume: row?.volume ?? 0,
        ml: mlIn(size),
        water: Number(water?.time) || 0,
        foam: foamed && {
          bubbleRate: Number(foamed.p10) || 0,
          motorRate: Number(foamed.p11) || 0,
          hotTemperature: Number(foamed.p12) || 0,
        },
      }
    })
  }
  showLevels(temperature.levels, stored.temp_big, stored.temp_small)
  showLevels(sweetness.levels, stored.sweet_big, stored.sweet_small)
  const made = Array.isArray(stored.make) ? stored.make : (stored.make?.order ?? [])
  making.order = made.map(step => {
    const { channel_name, goods_title } = typeof step === 'string' ? { channel_name: step } : step
    return shownLane(channel_name, goods_title ?? steps.find(({ name }) => name === channel_name)?.title)
  })
}
