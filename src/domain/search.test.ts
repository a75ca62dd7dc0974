import { expect, it } from 'vitest'
import { mentions } from './search'

it.each([
  ['capitals', 'Central Station 1', 'central station', true],
  ['Cyrillic capitals', 'ЦЕНТРАЛЬНЫЙ вокзал', 'Центральный', true],
  ['full width', 'Cola 12', 'ＣＯＬＡ　１２', true],
  ['half-width katakana', 'コーラ', 'ｺｰﾗ', true],
  ['an accent typed by itself', 'Café', 'cafe\u0301', true],
  ['a number', 860921043, '9210', true],
  ['a blank that the name lacks', 'Milktea', 'milk tea', false],
  ['what is no pattern', 'Hall (1)', '.', false],
  ['no name', null, 'null', false],
])('a search for %s', (_, text, words, is) => expect(mentions(text, words)).toBe(is))
