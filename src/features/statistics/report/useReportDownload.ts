import { computed, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { communityReport, comProfitReport, downloadReport, temperatureReport } from '@/api/statistics'
import { formatDate, localDay } from '@/domain/dates'
import { periodOf, type Range } from '@/domain/period'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { machineDev } from '@/shared/machines/kinds'
import { useToday } from '@/shared/page/onNewDay'
import { useReportLink } from '@/shared/period/useReportLink'
import type { Filter } from '@/ui/filter/filterRows'
import { toast } from '@/ui/notice'
import { reportKinds, wantedReport, type WantedReport } from './wantedReport'

/** Exports a report that another page has asked for. */
export function useReportDownload() {
  const wanted = wantedReport(usePageQuery())
  /** Such as "2024-05". */
  const month = ref(formatDate(new Date(), 'yyyy-MM'))
  const today = useToday()
  const chosenRange = shallowRef<Range>()
  const range = computed({
    get: () => chosenRange.value ?? periodOf('today', localDay(today.value)),
    set: chosen => (chosenRange.value = chosen),
  })
  /** The index of the selected option in each row. */
  const positions = ref(wanted?.rows.map(() => 0) ?? [])
  /** The selected family and model. */
  const machines = shallowRef<Filter>({})

  function make({ kind, rows, machine_code }: WantedReport): Promise<Answer<string>> {
    const { first: begin_time, last: end_time } = range.value
    if (kind === reportKinds.temperature) return temperatureReport({ begin_time, end_time, machine_code })

    const [id = '', place = '', group = ''] = rows.map(({ ids }, row) => ids[positions.value[row]!])
    const date = month.value.replace('-', '')
    if (kind === reportKinds.community) return communityReport({ date, network_id: id })
    if (kind === reportKinds.communityProfit) return comProfitReport({ date, share_id: id })

    const { account_id = 0 } = agent.agent_info
    if (kind === reportKinds.place) return downloadReport({ account_id, etype: 3, date, machine_place_id: id })
    if (kind === reportKinds.placeProfit) return downloadReport({ account_id, etype: 1, date, machine_place_id: id })
    const { family = '', model } = machines.value
    const { dev, screen } = machineDev(family, model)
    return downloadReport({
      account_id,
      etype: 0,
      date,
      machine_code: id,
      machine_place_id: place,
      machine_group_id: group,
      machine_has_type: family,
      is_screen: screen,
      machine_has_dev: dev,
    })
  }
  const offer = useReportLink()

  return {
    wanted,
    month,
    range,
    positions,
    machines,
    download() {
      if (wanted) void offer(() => make(wanted), t('own.nothingToExport'))
      else toast(t('tips.exportError'), { duration: 2000 })
    },
  }
}
