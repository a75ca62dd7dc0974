import { describe, expect, it } from 'vitest'
import type { ChannelRecord } from '@/api/lanes'
import { allMachineDev } from '@/deployment/devices'
import { hasBase, laneCopy } from './machineLanes'

const { milkTeaI, milkTeaII, milkTeaIV, milkTeaV } = allMachineDev
const lane = (new_channel_name: string, more: Partial<ChannelRecord> = {}) =>
  ({ new_channel_name, channel_id: 1, channel_goods_id: 7, channel_state: 1, ...more }) as ChannelRecord

describe('a milk tea can begin with', () => {
  it.each([
    ['lane 07 of the first machine', milkTeaI, lane('07'), true],
    ['not with its sixth lane', milkTeaI, lane('06'), false],
    ['lane 06 of the fourth machine', milkTeaIV, lane('06'), true],
    ['not with its fifth lane', milkTeaIV, lane('05'), false],
    ['lane 18 of the fifth machine', milkTeaV, lane('18'), true],
    ['lane 20 of another one', milkTeaII, lane('20'), true],
    ['not with a lane between', milkTeaII, lane('13'), false],
    ['not without goods', milkTeaII, lane('12', { channel_goods_id: '0' }), false],
    ['not with a lane that was never set up', milkTeaII, lane('12', { channel_id: 0 }), false],
  ])('%s', (_, model, one, can) => expect(hasBase([lane('01'), one], model)).toBe(can))
})

it('the first four lanes, and those without goods, are not copied to other machines', () => {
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
