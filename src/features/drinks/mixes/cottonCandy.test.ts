import { expect, it } from 'vitest'
import { readCandy, sugarsFor } from './cottonCandy'

const [cylinder, flower, edgedFlower] = [0, 1, 2]
const lanes = ['02', '03']

it.each([
  ["adds the machine's first sugar where the old shape had none", edgedFlower, ['03'], lanes, ['03', '02', '02']],
  ['keeps only as many sugars as it takes', cylinder, ['03', '02', '02'], lanes, ['03']],
  ['leaves its sugars empty if the machine has none', flower, [], [], ['', '']],
])('a new shape %s', (_, shape, chosen, offered, sugars) => {
  expect(sugarsFor(shape, chosen, offered)).toEqual(sugars)
})

it.each([
  [3, '01,03', { shape: edgedFlower, sugars: ['01', '03'] }],
  [9, '01,03', { shape: -1, sugars: ['01', '03'] }],
  [1, null, { shape: cylinder, sugars: [] }],
])('keeps the stored sugars of a cotton candy with `coll_set` %i: %j', (coll_set, out, candy) => {
  const stored = {
    coll_pic: '/cloud.png',
    master_id: 1,
    coll_title: 'Cloud',
    money: 10,
    promotion_money: 9,
    member_money: 0,
  }
  expect(readCandy({ ...stored, coll_set, detail_out: out as string })).toMatchObject({
    ...candy,
    goods: { picture: '/cloud.png', price: 10, discount: 9, rate: '90.00', member: '' },
  })
})
