import { computed, ref, shallowRef } from 'vue'
import { getServiceList, type CustomerServiceRecord } from '@/api/administration'
import {
  changeMachineMessage,
  checkMachineMessage,
  getMahicneGroupList,
  type GroupRecord,
  type MachineInfoRecord,
} from '@/api/machines'
import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import type { Point } from '@/domain/map'
import { typedNumber } from '@/domain/numbers'
import { t } from '@/language'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { confirm_material } from '@/shared/handOvers'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { useReference } from './useReference'

/** Whose address holds: the machine's own report, or the operator's word. */
const [reported, given] = [1, 2]

const blank: MachineInfoRecord = {
  machine_code: '',
  machine_title: '',
  machine_has_screen: screenKinds.isScreen,
  machine_tax: '',
  machine_has_address: reported,
  machine_address: '',
  machine_street: '',
  machine_lng: null,
  machine_lat: null,
  machine_remark: '',
  machine_temp: '',
  machine_group_id: 0,
  machine_place_id: 0,
  machine_customer_id: 0,
  machine_scan_pic: 0,
  machine_scan_url: '',
  machine_show_title: '',
  machine_version: '',
  machine_soft_version: '',
}

/** The record as the server gave it; what it left out or empty is as in a blank one. */
const whole = (came: MachineInfoRecord): MachineInfoRecord => ({
  ...blank,
  ...Object.fromEntries(Object.entries(came).filter(([, value]) => value !== null)),
})

/** One machine, named by the address's `machine_id`, or several at once, by `machine_ids`. */
export function useMachineInformation() {
  const query = usePageQuery()
  const machine_id = query.text('machine_id')
  const machine_ids = query.json<(number | string)[]>('machine_ids') ?? []
  const isSingle = machine_id !== undefined
  const family = query.number('machine_type')
  const { agent_id, account_level = 1, show_title_set } = agent.agent_info

  const machine = ref<MachineInfoRecord>({
    ...blank,
    machine_has_screen: query.number('has_screen') ?? screenKinds.isScreen,
    machine_has_address: isSingle ? reported : given,
  })
  /** Such a machine reports no address. */
  const onlyGiven = computed(
    () => machine.value.machine_has_screen === screenKinds.noScreen || family === machineFamilies.shareCarType,
  )
  const usesReported = computed({
    get: () => !onlyGiven.value && machine.value.machine_has_address === reported,
    set: on => (machine.value.machine_has_address = on ? reported : given),
  })

  const point = computed<Point | undefined>({
    get() {
      const [lng, lat] = [Number(machine.value.machine_lng), Number(machine.value.machine_lat)]
      return lng && lat ? { lng, lat } : undefined
    },
    set: place => Object.assign(machine.value, { machine_lng: place?.lng, machine_lat: place?.lat }),
  })

  const group = useReference<GroupRecord>({
    load: () => getMahicneGroupList({ agent_id, place_id: account_level > 1 ? -1 : undefined }),
    idOf: row => row.group_id,
    titleOf: row => row.group_title,
    prompt: () => t('components.select.deviceGroupTip'),
  })
  const contact = useReference<CustomerServiceRecord>({
    load: () => getServiceList({ agent_id }),
    idOf: row => row.customer_id,
    titleOf: row => row.customer_title,
    prompt: () => t('pages.customerService.customerServiceTip'),
  })

  /** Pictures with a payment code; the first one is the machine's. */
  const pictures = shallowRef<{ id: number; url: string }[]>([])
  onPageShow(() => (pictures.value = confirm_material.read()?.urls ?? pictures.value))

  /** Those that have not come yet. */
  function readLists() {
    void group.read()
    void contact.read()
  }
  const { isRead, read, mayBeSaved, scroll } = useRecord(
    () => {
      const answer = checkMachineMessage({ machine_id })
      readLists()
      return answer
    },
    came => {
      machine.value = {
        ...whole(came),
        machine_tax: Number(came.machine_tax) || 0,
        machine_has_address: Number(came.machine_has_address),
        machine_has_screen: Number(came.machine_has_screen),
      }
      group.id.value = machine.value.machine_group_id
      contact.id.value = machine.value.machine_customer_id
      const id = Number(came.machine_scan_pic)
      pictures.value = id ? [{ id, url: came.machine_scan_url }] : []
      if (id) confirm_material.write({ urls: pictures.value })
      else confirm_material.remove() // a picture that was chosen for another machine
    },
  )
  if (isSingle) void read()
  else readLists()

  const { save } = useSave()
  function confirm() {
    if (isSingle && !mayBeSaved()) return
    const { machine_title, machine_address, machine_street, machine_remark, machine_show_title, machine_tax } =
      machine.value
    void save({
      checks: [
        isSingle && !machine_title && t('pages.market.pleaseFillMachineKeyword'),
        isSingle && !usesReported.value && !machine_street && t('pages.personal.addressDetailTip'),
        machine_show_title.length > 20 && t('pages.machine.machineTitleTip1'),
      ],
      indicator: 'mask',
      send: () =>
        changeMachineMessage({
          machine_id: isSingle ? machine_id : machine_ids.join(','),
          machine_title: isSingle ? machine_title : undefined,
          machine_has_address: usesReported.value ? reported : given,
          machine_address: isSingle && !onlyGiven.value ? machine_address : undefined,
          machine_street,
          machine_remark: isSingle ? machine_remark : undefined,
          machine_group_id: group.toSave(),
          machine_place_id: machine.value.machine_place_id,
          machine_customer_id: contact.toSave(),
          machine_scan_pic: pictures.value[0]?.id ?? 0,
          machine_lng: machine.value.machine_lng,
          machine_lat: machine.value.machine_lat,
          machine_show_title,
          machine_tax: typedNumber(machine_tax) ?? machine_tax,
        }),
      done: t('tips.changeSuccess'),
      refused: t('tips.changeError'),
      backAfter: 700,
    })
  }

  return {
    machine,
    isSingle,
    isRead,
    family,
    model: query.number('machine_dev'),
    /** 2 online, 1 offline. */
    state: query.number('machine_state'),
    titleLocked: show_title_set === 0,
    onlyGiven,
    usesReported,
    point,
    group,
    contact,
    scroll,
    confirm,
  }
}
