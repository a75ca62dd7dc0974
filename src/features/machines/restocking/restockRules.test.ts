import { describe, expect, it } from 'vitest'
import { aMachine } from '../../../../stand-in/records/machines'
import { isShort, restockFault, restockTile } from './restockRules'

// Families: 1 vending, 2 fresh food, 3 ice cream, 4 juice, 5 milk tea, 10 pizza.

// `warn` 1 means enough stock, `state` 1 that nothing is wrong.
it.each([
  { family: 1, warn: 0, state: 1, short: true },
  { family: 1, warn: 1, state: 0, short: false },
  { family: 3, warn: 0, state: 1, short: false },
  { family: 3, warn: 1, state: 0, short: true },
])(
  'a machine of family $family with `warn` $warn and `state` $state is short: $short',
  ({ family, warn, state, short }) =>
    expect(isShort(aMachine({ machine_has_type: family, machine_is_warn: warn, machine_is_state: state }))).toBe(short),
)

describe('the tile of', () => {
  const full = { prices: true, stock: true }
  const bare = { prices: false, stock: false }
  it.each([
    { of: 'a vending lane', family: 1, lane: '02', shows: full, goesBy: 'warning' },
    { of: 'a fresh-food lane', family: 2, lane: '08', shows: full, goesBy: 'warning' },
    { of: 'an ice-cream lane', family: 3, lane: '07', shows: { prices: true, stock: false }, goesBy: 'state' },
    { of: "an ice-cream machine's cups", family: 3, lane: '08', shows: bare, goesBy: 'state' },
    { of: "a juice machine's fruit", family: 4, lane: '01', shows: full, goesBy: 'warning' },
    { of: "a juice machine's cups", family: 4, lane: '2', shows: bare, goesBy: 'state' },
    { of: 'a milk-tea lane', family: 5, lane: '1', shows: bare, goesBy: 'state' },
    { of: 'a pizza lane', family: 10, lane: '1', shows: full, goesBy: 'state' },
  ])('$of shows $shows, and is good or bad by its $goesBy', ({ family, lane, shows, goesBy }) => {
    const tileOf = (machine_is_warn: number, channel_state: number) =>
      restockTile({ channel_device_type: family, new_channel_name: lane, machine_is_warn, channel_state })
    // Enough stock, but a bad state. Then the reverse.
    expect(tileOf(1, 4)).toEqual({ ...shows, good: goesBy === 'warning' })
    expect(tileOf(0, 1)).toEqual({ ...shows, good: goesBy === 'state' })
  })
})

describe('errors that prevent restocking', () => {
  const lacksNothing = 'pages.replenish.replenishTip'
  const noPieces = 'pages.replenish.changeStockTip1'
  const unchanged = 'pages.replenish.changeStockTip'
  it.each([
    { family: 1, lane: 5, state: 1, stock: 3, says: unchanged },
    { family: 1, lane: 5, state: 1, stock: 10, says: undefined },
    { family: 2, lane: 5, state: 4, stock: 0, says: noPieces },
    { family: 3, lane: 1, state: 1, stock: 10, says: lacksNothing },
    { family: 3, lane: 1, state: 5, stock: 3, says: undefined },
    { family: 4, lane: 1, state: 1, stock: 3, says: unchanged },
    { family: 4, lane: 1, state: 1, stock: 0, says: noPieces },
    { family: 4, lane: 2, state: 1, stock: 10, says: lacksNothing },
    { family: 4, lane: 3, state: 8, stock: 3, says: undefined },
    { family: 5, lane: 1, state: 1, stock: 10, says: lacksNothing },
    { family: 5, lane: 1, state: 4, stock: 0, says: undefined },
    { family: 10, lane: 1, state: 1, stock: 0, says: undefined },
  ])('family $family, lane $lane, state $state, from 3 to $stock pieces: $says', ({ stock, says, ...lane }) =>
    expect(restockFault(lane, stock, 3)).toBe(says),
  )
})
