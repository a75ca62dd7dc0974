import { expect, it } from 'vitest'
import type { ChannelRecord } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'
import { actionOnAll, laneGroups, stockByGoods } from './machineLanes'

const lane = (new_channel_name: string, channel_goods_title = '', channel_stock: number | string = 1) =>
  ({ new_channel_name, channel_goods_title, channel_stock }) as ChannelRecord
const names = (lanes: ChannelRecord[]) => lanes.map(one => one.new_channel_name)

it('sorts lanes by number, but separates the sauces of french fries without sorting them', () => {
  const lanes = [lane('10'), lane('126'), lane('2'), lane('01'), lane('121')]
  expect(names(laneGroups(lanes, 1).selling)).toEqual(['01', '2', '10', '121', '126'])
  const fries = laneGroups(lanes, 15)
  expect([names(fries.selling), names(fries.sauces)]).toEqual([
    ['01', '2', '10'],
    ['126', '121'],
  ])
})

it('offers batch setting for all families except those that mix drinks or flavours', () => {
  const { iceCreamType, juiceType, milkTeaType, coffeeType, diyMilkTeaType } = machineFamilies
  const { yogurtType, cottonCandyType } = machineFamilies
  expect(Object.values(machineFamilies).filter(family => actionOnAll(family, 0) !== 'batch')).toEqual([
    ...[iceCreamType, juiceType, milkTeaType, coffeeType],
    ...[diyMilkTeaType, yogurtType, cottonCandyType],
  ])
})

it('sums up the stock of all lanes with the same goods, even if it arrives as text', () => {
  const lanes = [lane('10', 'Tea', '3'), lane('02', 'Cola', 2), lane('03', 'Tea', 0), lane('04', 'Tea', '5')]
  const stock = stockByGoods([...lanes, lane('05'), lane('06')])
  expect(stock.map(one => [one.channel_goods_title, one.new_channel_name, one.channel_stock])).toEqual([
    ['Cola', '02', 2],
    ['', '05', 2],
    ['Tea', '10', 8],
  ])
})
