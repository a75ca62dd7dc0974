// What a screen reader says of controls that look alike: each is told from its neighbours.
import { expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'

type Role = 'button' | 'checkbox' | 'switch' | 'tab'
const push = '/managementItem_11/productPush/productPushDetail?picture_id=5'

it.each<[path: PagePath, within: string, role: Role, name: string]>([
  [push, 'Date range', 'checkbox', 'No limit'],
  [push, 'Time period', 'checkbox', 'No limit'],
  [push, 'Time period', 'button', 'Start time: 20:00'],
  ['managementItem_14/messageSettings/messageSettings', 'System Notification', 'switch', 'Email notification'],
  ['/managementItem_21/roleDetail/roleDetail?role={"id":11}', 'Recharge Statistics', 'checkbox', 'View statistics'],
  ['managementItem_11/advertisingPlan/advertisingPlan', 'Type of Material', 'tab', 'All'],
])('%s has in "%s" one %s "%s"', async (path, within, role, name) => {
  await openApp(path, { language: 'en' })
  const group = screen.getByRole(role === 'tab' ? 'tablist' : 'group', { name: within, exact: true })
  await expect.poll(() => group.getByRole(role, { name, exact: true }).elements().length).toBe(1)
})
