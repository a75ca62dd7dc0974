/*
 * Drives the two filter drawers by their visible texts and checks the events they send to the
 * page. Choices travel as positions in each row's list, where 0 is "all", so the tests compare
 * both the order of the rows and the index in each. Picking in a sheet and confirming the drawer
 * are separate steps, which is why `common.confirm` is often tapped twice.
 */
import { expect, it } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { showPart } from '@kit'
import { machineDevData } from '@/shared/machines/kinds'
import JPickerDate from '@/ui/picker/JPickerDate.vue'
import DrawerDetail from './DrawerDetail.vue'
import DrawerDetailTwo from './DrawerDetailTwo.vue'

/**
 * Only the first row has a key: its choice is reported at once, while the second reports an empty
 * key.
 */
const rows = [
  { title: 'Place', drawerPicker: ['all', 'North', 'South'], key: 'place' },
  { title: 'Group', drawerPicker: ['all', 'First'] },
]

it('reports the position of each row, hidden ones included, and stays open', async () => {
  const { tap, see, heard } = await showPart(DrawerDetailTwo, { show: true, drawerDetail: rows, hideIndey: [1] })
  await tap('Place')
  await tap('South')
  await tap('common.confirm')
  await see('Place South')
  await tap('common.confirm')
  // South is at position 2 of its list. The hidden Group row still reports its 0, because a page
  // reads the rows by their order.
  expect(heard).toEqual([
    ['placeSelect', 2],
    [
      'handleDetermine',
      [
        { title: 'Place', index: 2, key: 'place', titleDetail: 'South' },
        { title: 'Group', index: 0, key: '', titleDetail: 'all' },
      ],
    ],
  ])
  await tap('common.reset')
  await see('Place all')
  expect(heard.at(-1)).toEqual(['handleReset'])
})

// `useMachineFilter` flattens the indexes of all rows and reads family and model after the five
// others, so this pair has to come last. Here family 5 is the milk tea machine and 3 the position
// of its third model.
it('reports family and model last', async () => {
  const { drawerDetailTwoData } = machineDevData()
  const { tap, heard } = await showPart(DrawerDetailTwo, {
    show: true,
    drawerDetailTwo: drawerDetailTwoData.value,
    chosenKind: [5, 3],
  })
  await tap('common.confirm')
  expect(heard).toMatchObject([['handleDetermine', [{ index: [5, 3], titleDetail: [['奶茶机'], ['奶茶机三代']] }]]])
})

it('a cancelled sheet opens again on the chosen text', async () => {
  const { tap, heard } = await showPart(DrawerDetailTwo, { show: true, drawerDetail: rows })
  await tap('Place')
  await tap('South')
  await tap('common.cancel')
  await tap('Place')
  await tap('common.confirm')
  // Had the sheet kept South after the cancel, confirming would have reported `placeSelect` with
  // 2.
  expect(heard).toEqual([]) // nothing new was chosen
})

it('the free row takes a typed text or a picked one', async () => {
  const filter_other = { title: 'Plan', drawerPicker: ['all', 'Gold 100', 'Gold'], placeholder: 'Name of a plan' }
  const { tap, fill, see, part } = await showPart(DrawerDetailTwo, { show: true, show_other: true, filter_other })
  await fill('Name of a plan', '100')
  // A typed text chooses an entry that contains it, so 100 finds "Gold 100"; "silver" is in none
  // and falls back to "all".
  await see('Plan Gold 100')
  await fill('Name of a plan', 'silver')
  await see('Plan all')
  await tap('Plan')
  await tap('Gold')
  await tap('common.confirm')
  await see('Plan Gold') // though the text before it holds the same word
  expect(part().otherInput).toBe('Gold')
})

it('the bounds of the date range are the page’s to choose', async () => {
  const { tap, heard } = await showPart(DrawerDetailTwo, { show: true, date_time: true, firstTime: '2024-05-01 08:00' })
  await tap('2024-05-01 08:00')
  await tap('0000-00-00 00:00')
  // A tap on a bound only names it to the page. No `lastTime` was given, so that bound shows as
  // zeros.
  expect(heard).toEqual([
    ['toggleTab', 'firstTime'],
    ['toggleTab', 'lastTime'],
  ])
})

it('a picker that the page placed before the drawer opens above it', async () => {
  const picking = ref(false)
  const firstTime = ref('2024-05-01')
  const Page = defineComponent(() => () => [
    h(JPickerDate, {
      show: picking.value,
      value: '2024-05-02',
      onConfirm(date) {
        picking.value = false
        firstTime.value = date
      },
    }),
    h(DrawerDetailTwo, {
      show: true,
      date_time: true,
      firstTime: firstTime.value,
      // The drawer comes after the picker in the page and is already open, so the picker has to
      // rise above it for its confirm to take the tap.
      onToggleTab: () => (picking.value = true),
    }),
  ])
  const { tap, see } = await showPart(Page, {})
  await tap('2024-05-01')
  await tap('common.confirm')
  await see('2024-05-02')
})

it('the drawer without families reports its rows alone, and no reset', async () => {
  const { tap, heard } = await showPart(DrawerDetail, { show: true, drawerDetail: rows, chosen: [2, 1] })
  await tap('common.confirm')
  await tap('common.reset')
  await tap('common.confirm')
  const positions = heard.map(([event, result]) => [event, (result as { index: number }[]).map(row => row.index)])
  // The reset sends no event of its own; it shows only in the second confirm, where both positions
  // are back at 0.
  expect(positions).toEqual([
    ['handleDetermine', [2, 1]],
    ['handleDetermine', [0, 0]],
  ])
})
