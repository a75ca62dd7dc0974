import { beforeAll, describe, expect, it } from 'vitest'
import { showPart } from '@kit'
import { machineFamilies } from '@/domain/machineFamilies'
import { setLocale } from '@/language'
import { aMachine } from '../../../stand-in/records/machines'
import { payTypes } from '../payTypes'
import { machineDev, machineTypes } from './kinds'
import { getChannelDefaultValue } from './laneDefaults'
import { getChannelStateList } from './laneStates'
import { machinesInWords } from './machinesInWords'
import MachineListItem from './MachineListItem.vue'

beforeAll(() => setLocale('zh'))

describe("the name of a machine's kind", () => {
  // The family, the model and the screen.
  it.each([
    [[1, 0, 1], '有屏售货机'],
    [['1', '0', '2'], '无屏售货机'],
    [[1], '售货机'],
    [[6, 0, 1], '有屏称重柜'],
    [[2, 6], '单柜生鲜机'],
    [[2, 9], '通用生鲜机'],
    [[3, 1634], '冰淇淋机三代'],
    [[4, 11], '橙汁机'],
    [[4, 12], '果汁机'],
    [[5, 170], '奶茶机四代'],
    [[8, 2210], '咖啡机九代'],
    [[8, 221], '咖啡机十代'],
    [[8, 999], '咖啡机'],
    [[9, 511], '共享童车'],
    [[18], '薯条气泡水机'],
    [[17], ''],
    [[0], ''],
    [[], ''],
  ])('%j is "%s"', (machine, name) => expect(machineTypes(...machine)).toBe(name))
})

it('names each family', () =>
  expect(Object.values(machineFamilies).map(family => machineTypes(family))).toEqual([
    ...['售货机', '通用生鲜机', '雪糕机', '果汁机', '奶茶机', '称重柜', '盒饭机', '咖啡机', '共享童车', '披萨机'],
    ...['DIY奶茶机', '酸奶机', '面机', '棉花糖机', '薯条机', '汉堡机', '薯条气泡水机'],
  ]))

it('names up to three machines, and counts more', () => {
  const machines = ['Hall', 'Gate', 'Lobby', 'Yard'].map(machine_title => ({ machine_title }))
  expect([machines.slice(1), machines].map(machinesInWords)).toEqual(['Gate，Lobby，Yard', '4台设备'])
})

describe("the filter's model column", () => {
  it.each([
    [1, 2, '', 2],
    [6, 0, '', ''],
    [2, 3, -1, ''], // all models but the first two
    [3, 2, 20, ''],
    [4, 2, 11, ''],
    [5, 7, 1139, ''],
    [7, 2, 1983, ''],
    [8, 5, 2144, ''],
    [8, 6, 2148, ''],
    [8, 10, 221, ''],
    [13, 1, '', ''],
    [0, 0, '', ''],
  ])('family %s, position %s: selects model "%s" and screen "%s"', (family, position, dev, screen) =>
    expect(machineDev(family, position)).toEqual({ dev, screen }),
  )
})

it.each([
  ['an unknown code', [1, 1, 'Till'], 'Till'],
  ['an unknown code without a name', [1, 1, ''], '余额支付'],
  ['a code of the family', [6, 1, 'Till'], '微信免密支付'],
  ['a code without a family', [undefined, 3, 'Till'], '现金支付'],
  ['a code without a family that weighing cabinets have, too', ['', 2, 'Till'], '银联支付'],
] as const)('names the payment method for %s', (_, [family, code, name], shown) =>
  expect(payTypes(family, code, name)).toBe(shown),
)

describe('the initial settings of a coffee machine', () => {
  // The model and the lane.
  it.each([
    ['include water for a powder', 1712, '12', { volume: 2, volume1: 13, threshold: 0 }],
    ['include a stock and a capacity', 2210, 9, { volume: 6, threshold: 100, capacity: 99999, stock: 99999 }],
    [
      'include three amounts of water for beans',
      2194,
      '06',
      { volume: 10, volume2: 0.2, volume3: 0.5, volume4: 30, capacity: 99999, stock: 999999 },
    ],
  ])('%s', (_, model, lane, volume) => expect(getChannelDefaultValue(8, model, lane).volume).toMatchObject(volume))
  it.each([
    ['a model without lane settings', 445, 6],
    ['a lane without settings', 2144, 4],
    ['a missing lane', 1712, undefined],
  ])('cover only the drink, not the lane, for %s', (_, model, lane) => {
    const { volume, ...drink } = getChannelDefaultValue(8, model, lane)
    expect(volume).toBeUndefined()
    expect(drink).toMatchObject({ p1: 6, p12: 35 })
    expect(drink).not.toHaveProperty('p13')
  })
  it('differ for models that extract in stages', () =>
    expect(getChannelDefaultValue(8, 2210)).toMatchObject({ p1: 12.5, p9: 140, p14: 0 }))
  // 8 is the family of coffee machines, but only as a number.
  it.each([3, '8'])('are empty for family %j', family => expect(getChannelDefaultValue(family, 1712, 12)).toEqual({}))
  it('are a copy, which the caller can change', () => {
    getChannelDefaultValue(8, 1712, 12).volume!.volume = 99
    expect(getChannelDefaultValue(8, 1712, 12).volume!.volume).toBe(2)
  })
})

describe('the states of a lane', () => {
  // 1 stands for normal, 2 for disabled. The others are shortages.
  const plain = [1, 2]
  const material = [1, 4, 5]
  const cup = [1, 6, 7]
  const [lid, straw, film] = [
    [1, 8],
    [1, 9],
    [1, 10],
  ]
  // The family, the model and the lane.
  it.each([
    ['ice cream, cups', 3, 15, 8, cup],
    ['ice cream, material', 3, 15, 2, material],
    ['third ice-cream model, cups', 3, 1634, 2, cup],
    ['third ice-cream model, material', 3, 1634, 1, material],
    ['juice, lids', 4, 10, 3, lid],
    ['juice, nothing', 4, 10, 4, []],
    ['fourth milk-tea model, film', 5, 170, 2, film],
    ['milk tea, cups', 5, 203, '02', cup],
    ['milk tea, straws', 5, 203, 3, straw],
    ['first coffee model, straws', 8, 445, 5, straw],
    ['seventh coffee model, cups', 8, 2145, 3, cup],
    ['seventh coffee model, lids', 8, 2145, 5, lid],
    ['ninth coffee model, material', 8, 2210, 3, material],
    ['unknown coffee machine', 8, 999, 1, material],
    ['yogurt, lids', 12, 0, 6, lid],
    ['vending machine', 1, 0, 12, plain],
    ['a family that is a text counts as unknown', '8', 445, 5, plain],
  ])('match its content: %s', (_, family, model, lane, values) =>
    expect(getChannelStateList(family, model, lane).map(state => state.value)).toEqual(values),
  )
  it('have names', () => expect(getChannelStateList(1, 0, 1)[1]).toEqual({ name: '禁用', value: 2 }))
})

it("keeps a machine's states in view beside a long place name", async () => {
  await showPart(MachineListItem, { machine: aMachine(), place: 'Halle'.repeat(40), warning: '缺货' })
  const [row, state] = ['.machine', '.pill.bad'].map(part => document.querySelector(part)!.getBoundingClientRect())
  expect(state!.right).toBeLessThanOrEqual(innerWidth)
  expect(row!.height).toBeLessThan(150)
})
