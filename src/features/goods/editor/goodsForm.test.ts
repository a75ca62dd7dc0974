import { describe, expect, it } from 'vitest'
import type { GoodsDetail } from '@/api/goods'
import { formOf, newGoods, sentGoods, type GoodsForm } from './goodsForm'

const cola: GoodsDetail = {
  master_title: ' Cola ',
  master_alias_title: 'Кола',
  master_cost_price: '1.925',
  master_price: '12.50',
  master_promotion_price: 0,
  master_discount_rate: '100.00',
  master_member_price: 9,
  master_cate: 3,
  master_cover: '/cover.png',
  master_show: '["/1.png", "/2.png"]',
  master_distribution: 2,
  master_code: '690',
  master_desc: '<p>50% off</p>',
  master_alias_desc: '%3Cp%3E50%25%20off%3C%2Fp%3E',
  label: [{ label_id: 7 }, { label_id: '2' }],
}
const send = (goods: Partial<GoodsDetail> = {}, change: Partial<GoodsForm> = {}) => {
  const record = { ...cola, ...goods }
  return sentGoods(record, { ...formOf(record), ...change })
}

it('sends unchanged fields back as they were', () =>
  expect(send()).toEqual({
    goods_title: ' Cola ',
    goods_cost_price: 1.925,
    goods_price: 12.5,
    goods_promotion_price: 0,
    goods_discount_rate: 100,
    goods_member_price: 9,
    goods_code: '690',
    goods_cate: 3,
    goods_cover: '/cover.png',
    goods_desc: '<p>50% off</p>',
    master_distribution: 2,
    master_show: '["/1.png", "/2.png"]',
    label: '7,2',
    master_alias_title: 'Кола',
    master_alias_desc: '%3Cp%3E50%25%20off%3C%2Fp%3E',
  }))

it('sends a new goods, including the fields that the form lacks', () =>
  expect(
    sentGoods(newGoods, { ...formOf(newGoods), retail: '4.00', discount: '3.00', picture: '/1.png' }),
  ).toMatchObject({
    goods_code: '',
    goods_cate: '',
    master_distribution: 3,
    label: '',
    goods_desc: '',
    goods_discount_rate: 75,
    goods_cover: '/1.png',
    master_show: '["/1.png"]',
  }))

it('recalculates the discount rate once a price has changed', () =>
  expect(send({}, { discount: '10.00' }).goods_discount_rate).toBe(80))

it.each([undefined, null, ''])('calculates the discount rate if the stored one is %j', none => {
  const stored = { master_discount_rate: none as never, master_promotion_price: 10 }
  expect(send(stored).goods_discount_rate).toBe(80)
})

it('sends an empty text if there is no list of pictures', () =>
  expect(send({ master_show: undefined as never })).toMatchObject({ goods_cover: '/cover.png', master_show: '' }))

it('sends the first delivery option if none was set', () =>
  expect(send({ master_distribution: 0 }).master_distribution).toBe(1))

it('sends an empty text if there is no category', () => expect(send({ master_cate: 0 }).goods_cate).toBe(''))

describe('pictures', () => {
  it.each([
    ['["/1.png","/2.png"]', '/1.png', '["/new.png","/2.png"]'],
    ['', '/cover.png', '["/new.png"]'],
    ['no list', '/cover.png', '["/new.png"]'],
    ['[]', '', '["/new.png"]'],
  ])('stored as %s: the form shows "%s", and a new picture replaces it', (master_show, shown, after) => {
    expect(formOf({ ...cola, master_show }).picture).toBe(shown)
    expect(send({ master_show }, { picture: '/new.png' })).toMatchObject({
      goods_cover: '/new.png',
      master_show: after,
    })
  })
})
