// Announcements of screen readers, and the keyboard's focus.
import { expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import { openApp } from '@kit'
import { t } from '@/language'
import type { PagePath } from '@/navigation/pages'
import { afterRender } from '@/ui/afterRender'

type Role = 'button' | 'checkbox' | 'switch' | 'tab'
const push = '/managementItem_11/productPush/productPushDetail?picture_id=5'

it.each<[path: PagePath, within: string, role: Role, name: string]>([
  [push, 'Date range', 'checkbox', 'No limit'],
  [push, 'Time period', 'checkbox', 'No limit'],
  [push, 'Time period', 'button', 'Start time: 20:00'],
  ['managementItem_14/messageSettings/messageSettings', 'System notification', 'switch', 'Email notification'],
  ['/managementItem_21/roleDetail/roleDetail?role={"id":11}', 'Recharge statistics', 'checkbox', 'View statistics'],
  ['managementItem_11/advertisingPlan/advertisingPlan', 'Type of material', 'tab', 'All'],
])('%s: the group "%s" has one %s "%s"', async (path, within, role, name) => {
  await openApp(path, { language: 'en' })
  const group = screen.getByRole(role === 'tab' ? 'tablist' : 'group', { name: within, exact: true })
  await expect.poll(() => group.getByRole(role, { name, exact: true }).elements().length).toBe(1)
})

/** Collects announcements. */
function listen(): string[] {
  const said: string[] = []
  new MutationObserver(changes => {
    for (const { addedNodes } of changes) said.push(...[...addedNodes].map(({ textContent }) => textContent!))
  }).observe(document.querySelector('[aria-live]')!, { childList: true, subtree: true })
  return said
}
const focus = () => document.activeElement as HTMLInputElement
/** Moves the focus to a control by "Tab", and presses "Enter". */
async function pressKey(app: Awaited<ReturnType<typeof openApp>>, text: string) {
  const control = app.element(text)!.closest<HTMLElement>('button, [role=button]')!
  for (let steps = 0; focus() !== control && steps < 40; steps++) await app.press('Tab')
  expect(focus()).toBe(control)
  await app.press('Enter')
}

it('marks the column and row headers of a table, and numbers its rows', async () => {
  await openApp('managementItem_1/revenueStatistics/revenueStatistics')
  const table = screen.getByRole('table')
  await expect.poll(() => table.getByRole('row').elements().length).toBe(2)
  const titles = table.getByRole('columnheader').elements()
  expect(titles[0]!.textContent).toBe(t('components.select.date'))
  const row = table.getByRole('row').elements()[1]!
  expect([...row.children].map(cell => cell.role)).toEqual(titles.map((_, column) => (column ? 'cell' : 'rowheader')))
  expect([table.element().ariaRowCount, row.ariaRowIndex]).toEqual(['2', '2'])
})

it('announces what a search has found', async () => {
  const app = await openApp('managementItem_2/machineList/machineList')
  await app.fill('pages.market.pleaseFillMachineKeyword', 'zzz')
  const said = listen()
  await app.press('Enter')
  await expect.poll(() => said).toContain(t('own.list.noMatch'))
  await app.tap('own.list.clear')
  await expect.poll(() => said.at(-1)).toMatch(/^\d+\+$/)
})

it('announces an error only once: as the description of the focused field', async () => {
  const app = await openApp('/managementItem_17/serviceDetail/serviceDetail')
  const said = listen()
  await app.tap('common.confirm')
  await expect.poll(() => focus().ariaInvalid).toBe('true')
  const fault = document.getElementById(focus().getAttribute('aria-describedby')!)!.textContent
  await app.see(fault)
  await afterRender() // any other announcement would have come by then
  await app.settled()
  expect(said).not.toContain(fault)
  await app.fill('pages.customerService.name', 'Day')
  expect(focus().ariaInvalid).toBeNull()
})

it('keeps the focus in a sheet over a drawer, and returns it to the drawer when the sheet closes', async () => {
  const app = await openApp('managementItem_2/machineList/machineList')
  await pressKey(app, 'own.filter')
  await app.see('common.reset')
  const row = app.element('pages.machine.machineState')!.closest('[role=button]')
  await pressKey(app, 'pages.machine.machineState')
  const sheet = () => document.querySelector('.sheet')
  await expect.poll(sheet).not.toBeNull()
  for (let steps = 0; steps < 8; steps++) {
    await app.press('Tab')
    expect(focus().closest('.page, .side-drawer')).toBeNull()
  }
  await app.press('Escape')
  await expect.poll(focus).toBe(row)
  await pressKey(app, 'common.confirm')
  await app.miss('common.reset')
})
