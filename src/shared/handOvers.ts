// What pages that pick something hand back: the page that asked reads it when it is shown again.
import type { MachineRecord } from '@/api/machines'
import { stored } from '@/platform/storage'

/** The machines chosen on the multi-select page. */
export const confirm_machine = stored<MachineRecord[]>('confirm_machine')

/** The pictures chosen in the material library, with their paths on the image server. */
export const confirm_material = stored<{ materialType?: string; type?: string; urls: { id: number; url: string }[] }>(
  'confirm_material',
)

/** The machine whose report is wanted; `reportType` 5 is the temperature report. */
export const downloadReport = stored<MachineRecord & { reportType: number }>('downloadReport')

/** What the goods picker chose; only pages that let goods be picked read it. */
export const bind_goods = stored<unknown>('bind_goods')
