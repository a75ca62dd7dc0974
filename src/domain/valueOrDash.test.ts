import { expect, it } from 'vitest'
import { valueOrDash } from './valueOrDash'

it.each([
  [0, '0'],
  ['2026-06-01 08:00:00', '2026-06-01 08:00:00'],
  ['', '–'],
  [null, '–'],
  ['0000-00-00', '–'],
  ['0000-00-00 00:00:00', '–'],
])('shows %o as %s', (came, shows) => expect(valueOrDash(came)).toBe(shows))
