import { table, type RecordOf } from '../table'

interface TemplateLane {
  channel_id: string
  channel_id_show: string
  channel_style: number
  channel_capacity: number
}

/** `temp_type`: 1 lanes, 2 weighing cabinet; `temp_status`: 2 in effect, 1 not. */
export const templates = table('temp_id', {
  temp_id: 0,
  temp_name: '',
  temp_type: 1,
  temp_type_id: 1,
  temp_status: 1,
  machine_id: [] as number[],
  temp_channel_new: [] as TemplateLane[],
  temp_a_door_lock: 0,
  temp_b_door_lock: 0,
  temp_a_stock_num: 0,
  temp_b_stock_num: 0,
  temp_a_left_stock_num: 0,
  temp_b_left_stock_num: 0,
  temp_a_right_stock_num: 0,
  temp_b_right_stock_num: 0,
})
export type Template = RecordOf<typeof templates>

const lanes = (count: number): TemplateLane[] =>
  Array.from({ length: count }, (_, n) => {
    const name = String(n + 1).padStart(2, '0')
    return { channel_id: name, channel_id_show: name, channel_style: n < 30 ? 1 : 2, channel_capacity: 8 }
  })

export const templateRecords = (machines: { machine_id: number; machine_has_type: number }[]) => ({
  templates: [
    ['四十货道标准模板', 1, 40],
    ['生鲜机通用模板', 2, 24],
    ['称重柜双开门', 6, 0],
    ['披萨机模板', 10, 6],
  ].map(([temp_name, family, count], n) =>
    templates.make({
      temp_id: n + 11,
      temp_name: String(temp_name),
      temp_type: family === 6 ? 2 : 1,
      temp_type_id: Number(family),
      temp_status: n % 2 ? 1 : 2,
      machine_id: machines
        .filter(machine => machine.machine_has_type === family)
        .slice(0, 2)
        .map(machine => machine.machine_id),
      temp_channel_new: lanes(Number(count)),
      ...(family === 6 && { temp_a_door_lock: 1, temp_a_stock_num: 5 }),
    }),
  ),
})
