import { ref } from 'vue'
import {
  changeParaSetting,
  getMachineTerminal,
  getParaSetting,
  type MachineParameterSet,
  type MachineRecord,
} from '@/api/machines'
import type { Answer } from '@/api/operation'
import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { machineTypes } from '@/shared/machines/kinds'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import {
  commonDefaults,
  commonFields,
  moneyFields,
  withParameters,
  withTerminal,
  type CommonSettings,
} from './commonSettings'
import { configFrom, familyFields, type MachineConfig } from './familyParameters'

type Machine = Pick<MachineRecord, 'machine_code'> & {
  machine_state: number
  machine_type: number
  machine_dev: number
}

const nothingToRead: Answer<MachineParameterSet> = { ok: false, msg: '', body: undefined, lost: 'aborted' }

/** One machine, given by the address's `machine_message`, or with `operate` 1 all those of its `code_list`. */
export function useMachineParameters() {
  const query = usePageQuery()
  const isBatch = query.number('operate') === 1
  const machine = query.json<Machine>('machine_message')
  const family = Number(isBatch ? query.text('machine_type') : machine?.machine_type)
  const codes = isBatch ? (query.json<string[]>('code_list') ?? []) : [machine?.machine_code ?? '']
  const code = codes[0] ?? ''
  const isCar = family === machineFamilies.shareCarType

  const common = ref<CommonSettings>({
    ...commonDefaults(),
    machine_code: code,
    machine_type: isBatch ? '' : machineTypes(family, machine?.machine_dev, screenKinds.isScreen),
    machine_type_id: family,
  })
  let config: MachineConfig = {}

  /** A save does not wait for it: without it the ways to pay go back as they were read. */
  async function readTerminal() {
    const answer = await getMachineTerminal({ code })
    if (answer.ok) common.value = withTerminal(common.value, answer.value)
  }
  const { isRead, read, mayBeSaved, scroll } = useRecord(
    async () => {
      if (isBatch) return nothingToRead
      void readTerminal()
      return getParaSetting({ code })
    },
    set => {
      config = configFrom(family, set)
      if (isCar) return
      // What was typed before the first reply stays: behind the mask nobody would see the old password come back.
      const typed = isRead.value ? '' : common.value.password
      common.value = withParameters(common.value, set)
      if (typed) common.value.password = typed
    },
  )
  if (!isBatch) void read()

  const { save } = useSave()
  function confirm() {
    if (!isBatch && !mayBeSaved()) return
    const { password } = common.value
    void save({
      checks: [
        !isCar && !password && t('pages.machine.homeLoginPasswordTip'),
        !isCar && password.length < 6 && t('tips.passwordFormat'),
      ],
      indicator: 'mask',
      send: () =>
        changeParaSetting({
          code,
          code_list: codes.join(','),
          ...commonFields(common.value),
          ...(!isBatch && moneyFields(common.value)),
          ...familyFields(config),
        }),
      done: t('tips.setSuccess'),
      refused: t('tips.setFail'),
      backAfter: 700,
    })
  }

  return { common, state: machine?.machine_state, scroll, confirm }
}
