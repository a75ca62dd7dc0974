import { expect, it } from 'vitest'
import { matchesSearch } from './search'

it.each([
  ['ignores capitals', 'Central Station 1', 'central station', true],
  ['ignores Cyrillic capitals', 'ЦЕНТРАЛЬНЫЙ вокзал', 'Центральный', true],
  ['ignores the width of wide letters', 'Cola 12', 'ＣＯＬＡ　１２', true],
  ['ignores the width of narrow Japanese letters', 'コーラ', 'ｺｰﾗ', true],
  ['finds an accent that was typed separately', 'Café', 'cafe\u0301', true],
  ['finds part of a number', 860921043, '9210', true],
  ["doesn't ignore spaces", 'Milktea', 'milk tea', false],
  ['treats a dot as a character, not as a pattern', 'Hall (1)', '.', false],
  ['finds nothing in a missing name', null, 'null', false],
])('%s', (_, text, words, is) => expect(matchesSearch(text, words)).toBe(is))
