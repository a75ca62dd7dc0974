/*
 * Checks that plays round up, so 1000 at 3 takes 334, and that a price of 0 gives "∞".
 */
import { expect, it } from 'vitest'
import { playsFor } from './games'

it.each([
  [1000, 3, 334],
  [999, 3, 333],
  [0.3, 0.1, 3],
  [0, 3, 0],
  [1000, 0, '∞'],
  [NaN, 3, '∞'],
])('an amount of %s is reached, at %s a play, after %s plays', (amount, price, plays) =>
  expect(playsFor(amount, price)).toBe(plays),
)
