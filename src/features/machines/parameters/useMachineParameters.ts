import { computed } from 'vue'
import { changeParaSetting, getMachineTerminal, getParaSetting, type MachineRecord } from '@/api/machines'
import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import { picked } from '@/domain/records'
import { t } from '@/language'
import { nav, usePageQuery } from '@/navigation/pageStack'
import { checkOperatePermission } from '@/session/permission'
import { machineTypes } from '@/shared/machines/kinds'
import { useMachineQuery } from '@/shared/machines/machineQuery'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import {
  commonDefaults,
  commonFields,
  moneyFieldsAsRead,
  withParameters,
  withTerminal,
  type CommonSettings,
} from './commonSettings'
import { familyFields, familyFieldsAsRead } from './familyParameters'

type Machine = Pick<MachineRecord, 'machine_code'> & {
  machine_state: number
  machine_type: number
  machine_dev: number
}

/**
 * Changes the password of one machine or, if the query has `operate=1`, of several. For these nothing is loaded: the other
 * settings in the request are defaults.
 */
export function useMachineParameters() {
  const query = usePageQuery()
  const machineQuery = useMachineQuery()
  const isBatch = query.number('operate') === 1
  const machine = query.json<Machine>('machine_message')
  const family = Number(isBatch ? query.text('machine_type') : machine?.machine_type)
  const codes = isBatch ? (query.list<string>('code_list') ?? []) : [machine?.machine_code ?? '']
  const code = codes[0] ?? ''
  /** This page has no fields for a children's car. */
  const hasFields = family !== machineFamilies.shareCarType

  const form = useForm<CommonSettings>({
    ...commonDefaults(),
    machine_code: code,
    machine_type: isBatch ? '' : machineTypes(family, machine?.machine_dev, screenKinds.isScreen),
    machine_type_id: family,
  })
  const common = form.values

  /** Loads what the payment terminal supports. Neither this page nor a save uses it. */
  async function readTerminal() {
    const answer = await getMachineTerminal({ code })
    if (answer.ok) form.take(picked(withTerminal(common, answer.value), ['showRefund', 'pay_types']))
  }
  const { value, scroll, foot, faults, save, maySave } = useEditor({
    form,
    load() {
      void readTerminal()
      return getParaSetting({ code })
    },
    fill: set => withParameters(common, set),
    isNew: isBatch || !hasFields, // for several machines nothing is loaded
    may: () => hasFields && checkOperatePermission('parameterSetting'),
    record: ['parameters', ...codes],
  })

  function confirm() {
    void save({
      checks: () => [
        !common.password && { text: t('pages.machine.homeLoginPasswordTip'), at: 'password' },
        common.password.length < 6 && { text: t('tips.passwordFormat'), at: 'password' },
      ],
      ...(isBatch && {
        question: t('own.several.changeMachines', [codes.length]),
        unknown: t('own.request.unknownIn', [t('menu.equipmentList')]),
      }),
      indicator: 'mask',
      send: () =>
        changeParaSetting({
          code,
          code_list: codes.join(','),
          ...commonFields(common),
          ...(isBatch
            ? { ...familyFields({}), disinfectSpot: undefined }
            : { ...moneyFieldsAsRead(value.value!), ...familyFieldsAsRead(value.value!) }),
        }),
      done: t('tips.setSuccess'),
      refused: t('tips.setFail'),
      backAfter: 700,
    })
  }

  return {
    common,
    hasFields,
    state: machine?.machine_state,
    scroll,
    foot,
    faults,
    confirm,
    openGame: computed(() =>
      maySave.value && machineQuery.machine_id && Number(value.value?.has_game) === 1
        ? () => nav.open('managementItem_2/gameSetting/gameSetting', machineQuery)
        : undefined,
    ),
  }
}
