import type { TextKey } from '@/language'

/** How it is with a promotion, a gift, an ad or a push. */
export const campaignStates = { notPutIn: 1, running: 2, expired: 3, paused: 4 } as const

const names: Record<number, TextKey> = {
  1: 'pages.advertisement.notPut',
  2: 'pages.advertisement.alreadyPut',
  3: 'pages.advertisement.expired',
  4: 'pages.advertisement.paused',
}
export const stateName = (state: unknown): TextKey | undefined => names[Number(state)]

/** The tabs of a list, each by the state that it shows; the first one shows all. */
export const stateTabs = [
  { name: 'common.all', state: 0 },
  { name: names[1]!, state: campaignStates.notPutIn },
  { name: names[2]!, state: campaignStates.running },
  { name: names[4]!, state: campaignStates.paused },
  { name: names[3]!, state: campaignStates.expired },
] as const satisfies readonly { name: TextKey; state: number }[]

/** What `status` deletes. */
export const deleted = -1

/** The one change of state that is offered beside deleting; none once it has expired, or where nobody knows how it is. */
export function nextState(state: unknown): { status: number; name: TextKey } | undefined {
  if (Number(state) === campaignStates.running)
    return { status: campaignStates.paused, name: 'pages.advertisement.pause' }
  const waits = [campaignStates.notPutIn, campaignStates.paused].some(one => one === Number(state))
  return waits ? { status: campaignStates.running, name: 'pages.advertisement.put' } : undefined
}
