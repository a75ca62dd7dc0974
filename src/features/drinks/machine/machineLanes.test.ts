import { describe, expect, it } from 'vitest'
import type { ChannelRecord } from '@/api/lanes'
import { allMachineDev } from '@/deployment/devices'
import { hasBase, laneCopy } from './machineLanes'

const { milkTeaI, milkTeaII, milkTeaIV, milkTeaV } = allMachineDev
const lane = (new_channel_name: string, more: Partial<ChannelRecord> = {}) =>
  ({ new_channel_name, channel_id: 1, channel_goods_id: 7, channel_state: 1, ...more }) as ChannelRecord

describe('the base of a milk-tea machine', () => {
  it.each([
    ['can be lane 07 of the first model', milkTeaI, lane('07'), true],
    ["can't be lane 06 of the first model", milkTeaI, lane('06'), false],
    ['can be lane 06 of the fourth model', milkTeaIV, lane('06'), true],
    ["can't be lane 05 of the fourth model", milkTeaIV, lane('05'), false],
    ['can be lane 18 of the fifth model', milkTeaV, lane('18'), true],
    ['can be lane 20 of another model', milkTeaII, lane('20'), true],
    ["can't be lane 13 of another model", milkTeaII, lane('13'), false],
    ['can be a lane without goods', milkTeaII, lane('12', { channel_id: '1', channel_goods_id: 0 }), true],
    ["can't be a lane without an id", milkTeaII, lane('12', { channel_id: '0' }), false],
  ])('%s', (_, model, one, can) => expect(hasBase([lane('01'), one], model)).toBe(can))
})

it('copies neither the first four lanes nor those without goods', () => {
  const lanes = [lane('04'), lane('05', { channel_state: 2 }), lane('06', { channel_goods_id: 0 }), lane('20')]
  const machine = { machine_code: 'A7', machine_id: 7, machine_type: 5, machine_dev: 475 }
  expect(laneCopy(machine, lanes)).toEqual({
    type: 5,
    machine_dev: 475,
    machine_id: 7,
    goods_ids: [7, 7],
    channel_names: ['05', '20'],
    status: [2, 1],
  })
})
