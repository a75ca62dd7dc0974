import type { Id } from '@/api/records'
import { usePageQuery } from '@/navigation/pageStack'

/** The editor's task: add the operator's first mix, add another or change one, or only show one. */
export const mixTasks = { first: 1, own: 2, view: 3 } as const

/** The request that the list of mixes passes to an editor, as `msg` in the address. */
export interface CollocationEditRequest {
  machineId: Id
  machineCode?: string | undefined
  machineType: number
  machineDev: number
  isChange: (typeof mixTasks)[keyof typeof mixTasks]
  /** 0: a new mix, or one that the machine came with. */
  colId: Id
  /** The ids of the lanes that an ice cream is mixed from. */
  colChannel?: string[] | undefined
  /** The path of its picture. */
  colImg?: string | undefined
}

/** The request in the editor's address, with defaults. */
export function useMixRequest() {
  const asked = usePageQuery().json<Partial<CollocationEditRequest>>('msg')
  if (!asked?.machineId) return undefined
  const { machineId, machineCode, machineType = 0, machineDev = 0, isChange = mixTasks.own, colId = 0 } = asked
  const colChannel = [asked.colChannel ?? []].flat().map(String)
  return { machineId, machineCode, machineType, machineDev, isChange, colId, colChannel, colImg: asked.colImg ?? '' }
}
export type MixRequest = NonNullable<ReturnType<typeof useMixRequest>>
