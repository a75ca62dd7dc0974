/*
 * Defines lane templates and builds the initial ones for a world. The short descriptions in
 * `initial` give only what differs from the table's defaults, with helpers generating their lanes.
 * `templateRecords` then completes them with ids, states and matching machines, so it needs the
 * machines first.
 */
import { table, type RecordOf } from '../table'

interface TemplateLane {
  channel_id: string
  channel_id_show: string
  channel_style: number
  channel_capacity: number
}

/**
 * Lane templates. `temp_type`: 1 lanes, 2 trays of a weighing cabinet, whose doors are `temp_a_…` and `temp_b_…`. `temp_type_id`:
 * the machine family. `temp_status`: 2 in effect, 1 and 3 stopped.
 */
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

/**
 * `more` receives the lane's number, counted from 1, and its fields replace the defaults. The
 * fries machine uses this to give lanes 121 to 126 a capacity of 38 and the others 1.
 */
const lanes = (count: number, more: (number: number) => Partial<TemplateLane>): TemplateLane[] =>
  Array.from({ length: count }, (_, n) => {
    // Pads to at least two digits: `07`, but `252`.
    const name = String(n + 1).padStart(2, '0')
    return { channel_id: name, channel_id_show: name, channel_style: 1, channel_capacity: 8, ...more(n + 1) }
  })
const holding = (channel_capacity: number) => () => ({ channel_capacity })

/**
 * The type demands a name, family and lanes; other fields may be left out.
 */
const initial: (Partial<Template> & Pick<Template, 'temp_name' | 'temp_type_id' | 'temp_channel_new'>)[] = [
  {
    temp_name: 'Standard with 40 lanes',
    temp_type_id: 1,
    temp_channel_new: lanes(40, number => (number > 30 ? { channel_style: 2, channel_capacity: 1 } : {})),
  },
  { temp_name: 'Fresh food machine', temp_type_id: 2, temp_channel_new: lanes(24, holding(5)) },
  {
    temp_name: 'Weighing cabinet with two doors',
    temp_type_id: 6,
    temp_type: 2,
    temp_channel_new: lanes(9, holding(20)),
    temp_a_door_lock: 1,
    temp_a_stock_num: 4,
    temp_b_door_lock: 2,
    temp_b_left_stock_num: 3,
    temp_b_right_stock_num: 2,
  },
  { temp_name: 'Pizza machine', temp_type_id: 10, temp_channel_new: lanes(6, holding(1)) },
  {
    temp_name: 'Fries machine with two fully equipped cabinets (and six sauces)',
    temp_type_id: 15,
    temp_channel_new: lanes(252, number => ({ channel_capacity: number > 120 && number < 127 ? 38 : 1 })),
  },
  { temp_name: 'Burger machine', temp_type_id: 16, temp_status: 3, temp_channel_new: lanes(12, holding(3)) },
]

/**
 * Each template names at most two machines of its family, or none if there are none. States
 * alternate between 2 and 1, but the template is spread afterwards, so the burger machine keeps
 * its own 3. The lanes must come after that spread, or the shared ones would replace the copies.
 */
export const templateRecords = (machines: { machine_id: number; machine_has_type: number }[]) => ({
  templates: initial.map((template, n) =>
    templates.make({
      temp_id: n + 11,
      temp_status: n % 2 ? 1 : 2,
      machine_id: machines
        .filter(machine => machine.machine_has_type === template.temp_type_id)
        .slice(0, 2)
        .map(machine => machine.machine_id),
      ...template,
      temp_channel_new: template.temp_channel_new.map(lane => ({ ...lane })), // a copy for each world
    }),
  ),
})
