import type { TextKey } from '@/language'

/** The states of a campaign: a promotion, a gift, an ad or a push. */
export const campaignStates = { notStarted: 1, running: 2, expired: 3, paused: 4 } as const

const names: Record<number, TextKey> = {
  1: 'pages.advertisement.notPut',
  2: 'pages.advertisement.alreadyPut',
  3: 'pages.advertisement.expired',
  4: 'pages.advertisement.paused',
}
export const stateName = (state: unknown): TextKey | undefined => names[Number(state)]

/** The tabs of a list, each with the state that it shows. 0 means all. */
export const stateTabs = [
  { name: 'common.all', state: 0 },
  { name: names[1]!, state: campaignStates.notStarted },
  { name: names[2]!, state: campaignStates.running },
  { name: names[4]!, state: campaignStates.paused },
  { name: names[3]!, state: campaignStates.expired },
] as const satisfies readonly { name: TextKey; state: number }[]

/** The `status` that deletes a campaign. */
export const deleted = -1

/** The change of state to offer, if any. */
export function nextState(state: unknown): { status: number; name: TextKey } | undefined {
  if (Number(state) === campaignStates.running)
    return { status: campaignStates.paused, name: 'pages.advertisement.pause' }
  const waits = [campaignStates.notStarted, campaignStates.paused].some(one => one === Number(state))
  return waits ? { status: campaignStates.running, name: 'pages.advertisement.put' } : undefined
}
