import { expect, it } from 'vitest'
import { isMailAddress } from './mailAddress'

it.each([
  ['first.last@mail.example.co', true],
  ['owner@shop.online', true],
  ['me+shop@mail.com', true],
  ["o'neill_1@my-shop.COM", true],
  ['a@b.xn--p1ai', true],
  ['', false],
  ['a', false],
  ['a@b', false],
  ['a@b.c', false],
  ['a@b.1a', false],
  ['a@b..de', false],
  ['a b@c.de', false],
  ['a@b@c.de', false],
  ['a@b.de ', false],
])('"%s" can be an email address: %s', (text, is) => expect(isMailAddress(text)).toBe(is))
