import { expect, it } from 'vitest'
import { chance, playsFor } from './games'

it.each([
  [1000, 3, 334],
  [999, 3, 333],
  [0.3, 0.1, 3],
  [0, 3, 0],
  [1000, 0, '∞'],
  [1000, undefined, '∞'],
])('%s is paid, at %s a play, after %s plays', (amount, price, plays) => expect(playsFor(amount, price)).toBe(plays))

it.each([
  [33.333, 33.33],
  [1.005, 1.01],
  [120, 120],
  [undefined, 0],
])('a chance of %s is kept as %s', (typed, kept) => expect(chance(typed)).toBe(kept))
