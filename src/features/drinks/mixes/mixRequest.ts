import type { Id } from '@/api/records'
import { usePageQuery } from '@/navigation/pageStack'

/** What is done with a mix: the first of one's own is set up, one's own is changed or added, the machine's is looked at. */
export const changes = { first: 1, own: 2, view: 3 } as const

/** What the list of mixes hands to an editor, as `msg` in its address. */
export interface CollocationEditRequest {
  machineId: Id
  machineCode?: string | undefined
  machineType: number
  machineDev: number
  isChange: (typeof changes)[keyof typeof changes]
  /** 0: a new one, or one that the machine came with. */
  colId: Id
  /** Ids of the lanes that an ice cream is mixed from. */
  colChannel?: string[] | undefined
  /** Path of its picture. */
  colImg?: string | undefined
}

/** What an editor has been asked for; undefined when nobody has asked. */
export function useMixRequest() {
  const asked = usePageQuery().json<Partial<CollocationEditRequest>>('msg')
  if (!asked?.machineId) return undefined
  const { machineId, machineCode, machineType = 0, machineDev = 0, isChange = changes.own, colId = 0 } = asked
  const colChannel = [asked.colChannel ?? []].flat().map(String)
  return { machineId, machineCode, machineType, machineDev, isChange, colId, colChannel, colImg: asked.colImg ?? '' }
}
export type MixRequest = NonNullable<ReturnType<typeof useMixRequest>>
