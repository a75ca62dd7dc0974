import { expect, it, vi } from 'vitest'
import type { PageAddress } from '@/navigation/pages'
import { pageLoaders, preloadPages } from './pages'

it('preloads pages one at a time, even if they fail', async () => {
  const fetched: string[] = []
  let inFlight = 0
  for (const address of Object.keys(pageLoaders) as PageAddress[])
    vi.spyOn(pageLoaders, address).mockImplementation(async () => {
      expect(inFlight++, 'signing in would wait for several pages').toBe(0)
      fetched.push(address)
      await new Promise(resolve => setTimeout(resolve))
      inFlight--
      throw new Error('lost')
    })
  const lost: unknown[] = []
  await preloadPages(error => void lost.push(error))
  expect(lost).toHaveLength(fetched.length)
  expect(fetched).toContain('managementItem_2/machineList/machineList')
  expect(fetched).toContain('managementItem_15/order/list')
  expect(fetched).not.toContain('managementItem_3/editor/editor')
})
