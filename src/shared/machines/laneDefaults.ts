import { drinksModel } from '@/deployment/devices'
import { isCoffee, type CoffeeModel } from '@/deployment/models'
import { machineFamilies } from '@/domain/machineFamilies'

/** The initial settings of a coffee machine's lane. The volumes are the ml that it gives per second or dose. */
export interface LaneDefaults {
  volume: number
  /** Water, in a lane for powder. */
  volume1: number
  /** Injected, hot and cold water, in a lane for beans. */
  volume2: number
  volume3: number
  volume4: number
  /** The stock at which the lane warns. */
  threshold: number
  capacity: number
  stock: number
}

const lane = (volume: number, more: Partial<LaneDefaults> = {}): LaneDefaults => ({
  volume,
  volume1: 0,
  volume2: 0,
  volume3: 0,
  volume4: 0,
  threshold: 0,
  capacity: 0,
  stock: 0,
  ...more,
})
const beans = (volume2: number, volume3: number, volume4: number) => ({ volume2, volume3, volume4 })
const refill = { threshold: 100, capacity: 99999, stock: 99999 }
const powder = lane(2, { volume1: 13 })

/** The initial settings of a coffee machine. */
interface CoffeeDefaults {
  /** The machine extracts the coffee in stages. */
  inStages?: true
  /** New lanes warn of a low stock by default. */
  warns?: true
  /** New lanes start with the `stock`, `capacity` and `threshold` of `lanes`. Other models ignore these. */
  refills?: true
  /** By lane number. */
  lanes: Partial<Record<number, LaneDefaults>>
}
const coffees: Record<CoffeeModel, CoffeeDefaults> = {
  coffeeI: { lanes: {} },
  coffeeII: { lanes: {} },
  coffeeIII: { lanes: {} },
  coffeeIV: {
    warns: true,
    lanes: {
      6: lane(10),
      7: lane(14),
      8: lane(6),
      9: lane(25),
      10: lane(25),
      11: lane(25),
      12: powder,
      13: lane(18),
      14: lane(18),
    },
  },
  coffeeV: { lanes: { 3: lane(10, beans(1, 5, 33)), 5: lane(14), 6: lane(25), 7: lane(6) } },
  coffeeVI: { lanes: { 4: lane(10, beans(1, 5, 33)), 5: lane(14), 7: powder } },
  coffeeVII: {
    warns: true,
    lanes: { 6: lane(10, beans(1, 5, 33)), 8: lane(14), 10: lane(25), 12: lane(6), 13: powder, 16: lane(3) },
  },
  coffeeVIII: {
    inStages: true,
    warns: true,
    refills: true,
    lanes: {
      6: lane(10, { ...beans(0.2, 0.5, 30), capacity: 99999, stock: 999999 }),
      8: lane(14),
      10: lane(25),
      12: lane(6, refill),
      13: powder,
      16: lane(3),
    },
  },
  coffeeIX: {
    inStages: true,
    warns: true,
    refills: true,
    lanes: {
      3: lane(10, beans(0.2, 0.5, 30)),
      5: lane(14),
      6: lane(25),
      7: lane(25),
      8: lane(6, refill),
      9: lane(6, refill),
      10: lane(6, refill),
    },
  },
  coffeeX: {
    inStages: true,
    lanes: {
      4: lane(10, beans(0.2, 0.5, 30)),
      5: lane(14),
      6: lane(14),
      ...Object.fromEntries([7, 8, 9, 10, 11, 12].map(number => [number, powder])),
      13: lane(25),
      14: lane(25),
      15: lane(6, refill),
      16: lane(6, refill),
      17: lane(6, refill),
    },
  },
}
/** The initial settings of a model; empty for an unknown one. */
export function coffeeDefaults(model: unknown): CoffeeDefaults {
  const known = drinksModel(model)
  return known && isCoffee(known) ? coffees[known] : { lanes: {} }
}

/** The settings of a coffee drink, named in `drinks/brewing.ts`. */
export type CoffeeParameters = Record<`p${1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11 | 12}`, number> &
  Partial<Record<'p13' | 'p14', number>>

const usual: CoffeeParameters = {
  p1: 6,
  p2: 6,
  p3: 14,
  p4: 1,
  p5: 3,
  p6: 0,
  p7: 0,
  p8: 1,
  p9: 0,
  p10: 10,
  p11: 80,
  p12: 35,
}
const inStages: CoffeeParameters = {
  p1: 12.5,
  p2: 10,
  p3: 4,
  p4: 70,
  p5: 12,
  p6: 60,
  p7: 100,
  p8: 12,
  p9: 140,
  p10: 10,
  p11: 80,
  p12: 35,
  p13: 0,
  p14: 0,
}

/**
 * The initial settings of a coffee drink and, as `volume`, of a lane. Empty for other families. A family or model that isn't a
 * number counts as unknown.
 */
export function getChannelDefaultValue(
  family: unknown,
  model: unknown,
  lane: number | string = 0,
): Partial<CoffeeParameters> & { volume?: LaneDefaults } {
  if (family !== machineFamilies.coffeeType) return {}
  const { lanes, inStages: staged } = coffeeDefaults(model)
  const volume = lanes[Number(lane)]
  return { ...(staged ? inStages : usual), ...(volume && { volume: { ...volume } }) }
}
