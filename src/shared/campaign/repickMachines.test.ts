/*
 * Picks a campaign's machines again through the pages of the opened app, as users with different
 * rights. The promise of `repickMachines` is awaited last, because it settles only after the taps
 * have confirmed the choice or the user has gone back.
 */
import { expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import { aMachine } from '../../../stand-in/records/machines'
import { accountOf } from '../../../stand-in/world'
import { repickMachines } from './repickMachines'

it.each([
  ['a sub-account keeps machines that it cannot see', withRights(63), [12, 99]], // only the right to see promotions
  ['a clerk keeps machines that he cannot see', { accounts: [accountOf('demo', '', { identity: 2 })] }, [12, 99]],
  ['the main account drops deleted machines', {}, [12]],
])('when the machines of a campaign are picked again, %s', async (_, who, ids) => {
  const machines = [11, 12].map(machine_id => aMachine({ machine_id, machine_title: `M${machine_id}` }))
  const app = await openApp('profile/bank/bank', { machines, ...who })
  const chosen = repickMachines([99, '11']) // the list has no machine 99
  // A tap toggles: 11 was chosen and is deselected here, while 12 is added next. Whether 99 stays
  // depends only on who is signed in.
  await app.tap('M11')
  await app.tap('M12')
  await app.tap('common.confirm')
  expect(await chosen).toEqual(ids)
})

it.each([
  ['can deselect his last machine while others remain that he cannot see', [99, 11], [99]],
  ['has to select one if there are no others', [11], undefined],
])('a user who sees some machines %s', async (_, before, after) => {
  const machines = [aMachine({ machine_id: 11, machine_title: 'M11' })]
  const app = await openApp('profile/bank/bank', { machines, ...withRights(63) })
  const chosen = repickMachines(before)
  await app.tap('M11')
  await app.tap('common.confirm')
  // Confirming an empty choice only shows a tip here, so the test has to go back, which gives
  // undefined.
  if (!after) {
    await app.see('pages.machine.selectMachineTip')
    await app.back()
  }
  expect(await chosen).toEqual(after)
})
