/*
 * Holds the state of a form that edits one machine, or gives several the same values, and builds
 * the request that saves it. The query decides the mode: with `machine_id` the editor fills the
 * form from the loaded record, otherwise the form keeps its starting values. The computed values
 * and both references work on the same reactive `form.values`, so what the page changes through
 * them is what `confirm` checks and sends.
 */
import { computed, toRef } from 'vue'
import { getServiceList, type CustomerServiceRecord } from '@/api/administration'
import { changeMachineMessage, checkMachineMessage, type GroupRecord, type MachineInfoRecord } from '@/api/machines'
import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import type { Point } from '@/domain/map'
import { amountOf } from '@/domain/prices'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { getGroups } from '@/shared/machines/machineLookups'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { useReference } from '@/shared/page/useReference'

/** The values of `machine_has_address`: the machine reports its address, or the user has typed it. */
const [reported, given] = [1, 2]

/**
 * Also the form's starting values. The null coordinates turn into 0 in `point`, which counts as no
 * position.
 */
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

/** Replaces missing and null fields with those of `blank`. */
const withDefaults = (came: MachineInfoRecord): MachineInfoRecord => ({
  ...blank,
  ...Object.fromEntries(Object.entries(came).filter(([, value]) => value !== null)),
})
/** Makes the typed address and its position one field, so that a merge never mixes two places. */
const formOf = ({ machine_street, machine_lng, machine_lat, ...others }: MachineInfoRecord) => ({
  ...others,
  place: { machine_street, machine_lng, machine_lat },
})

/** Edits the machine with the query's `machine_id`, or several with `machine_ids`. */
export function useMachineInformation() {
  const query = usePageQuery()
  const machine_id = query.text('machine_id')
  /** Whether the title on the machine's screen is read-only. */
  const titleLocked = agent.agent_info.show_title_set === 0
  const machine_ids = query.list<number | string>('machine_ids') ?? []
  // A `machine_id` in the query decides the mode alone; `machine_ids` is then ignored.
  const isSingle = machine_id !== undefined
  const family = query.number('machine_type')

  const form = useForm({
    ...formOf(blank),
    machine_has_screen: query.number('has_screen') ?? screenKinds.isScreen,
    machine_has_address: isSingle ? reported : given,
  })
  const machine = form.values
  // True for a machine without a screen or of the `shareCarType` family, whatever
  // `machine_has_address` says.
  const reportsNoAddress = computed(
    () => machine.machine_has_screen === screenKinds.noScreen || family === machineFamilies.shareCarType,
  )
  // The setter only records the choice, while the getter also needs a machine that can report. If
  // `reportsNoAddress` is true, this stays false even after it was set to true, and `confirm`
  // sends `given`.
  const usesReported = computed({
    get: () => !reportsNoAddress.value && machine.machine_has_address === reported,
    set: on => (machine.machine_has_address = on ? reported : given),
  })

  // The typed place as a point for the map. Missing, zero and non-numeric coordinates are all
  // falsy after `Number`, so one of them is enough to give undefined.
  const point = computed<Point | undefined>({
    get() {
      const [lng, lat] = [Number(machine.place.machine_lng), Number(machine.place.machine_lat)]
      return lng && lat ? { lng, lat } : undefined
    },
    // Clearing the point sets both coordinates to undefined and leaves the street as it was typed.
    set: to => Object.assign(machine.place, { machine_lng: to?.lng, machine_lat: to?.lat }),
  })

  // `toRef` ties the reference to the form's own field, so the id has no second copy that could
  // differ from what is sent.
  const group = useReference<GroupRecord>({
    id: toRef(machine, 'machine_group_id'),
    load: getGroups,
    idOf: row => row.group_id,
    titleOf: row => row.group_title,
    prompt: () => t('components.select.deviceGroupTip'),
  })
  const contact = useReference<CustomerServiceRecord>({
    id: toRef(machine, 'machine_customer_id'),
    load: () => getServiceList(),
    idOf: row => row.customer_id,
    titleOf: row => row.customer_title,
    prompt: () => t('pages.customerService.customerServiceTip'),
  })

  // Starts both reads without waiting for them, so a slow list doesn't hold up the form.
  function readLists() {
    void group.read()
    void contact.read()
  }
  const { scroll, foot, faults, save } = useEditor({
    form,
    load() {
      // The machine's request starts first, and its promise is what the editor gets. The lists run
      // beside it.
      const answer = checkMachineMessage({ machine_id })
      readLists()
      return answer
    },
    // The address and screen codes must become numbers, because `usesReported` and
    // `reportsNoAddress` compare with `===`: a "1" would not equal `reported`. An empty tax stays
    // empty instead of passing through `amountOf`.
    fill: came => ({
      ...formOf(withDefaults(came)),
      machine_tax: came.machine_tax === '' ? '' : amountOf(came.machine_tax, 0),
      machine_has_address: Number(came.machine_has_address),
      machine_has_screen: Number(came.machine_has_screen),
    }),
    isNew: !isSingle, // for several machines nothing is loaded
    may: 'editInfo',
    record: ['machine information', ...(isSingle ? [machine_id] : machine_ids)],
  })
  // `load` reads the lists for a single machine. For several it doesn't run, so they are read
  // here.
  if (!isSingle) readLists()

  const confirm = () =>
    save({
      // A false entry is a check that passed or doesn't apply. Name and street are required only
      // for a single machine. The limit on the shown title holds in both modes unless the title is
      // locked: 20 characters pass, 21 don't.
      checks: () => [
        isSingle && !machine.machine_title && { text: t('own.enter.machineName'), at: 'title' },
        isSingle && !usesReported.value && !machine.place.machine_street && t('pages.personal.addressDetailTip'),
        !titleLocked &&
          machine.machine_show_title.length > 20 && { text: t('pages.machine.machineTitleTip1'), at: 'shownTitle' },
      ],
      ...(!isSingle && {
        question: t('own.several.changeMachines', [machine_ids.length]),
        unknown: t('own.request.unknownIn', [t('menu.equipmentList')]),
      }),
      indicator: 'mask',
      // Several ids go out as one text, for example "5,6", and the title, address and remark that
      // belong to one machine are left undefined. An empty tax is sent as empty text, because
      // `Number('')` would turn it into 0.
      send: () =>
        changeMachineMessage({
          machine_id: isSingle ? machine_id : machine_ids.join(','),
          machine_title: isSingle ? machine.machine_title : undefined,
          machine_has_address: usesReported.value ? reported : given,
          machine_address: isSingle && !reportsNoAddress.value ? machine.machine_address : undefined,
          machine_remark: isSingle ? machine.machine_remark : undefined,
          machine_group_id: machine.machine_group_id, // sent even if this account can't see the group
          machine_place_id: machine.machine_place_id,
          machine_customer_id: machine.machine_customer_id,
          machine_scan_pic: Number(machine.machine_scan_pic),
          ...machine.place,
          machine_show_title: machine.machine_show_title,
          machine_tax: machine.machine_tax === '' ? '' : Number(machine.machine_tax),
        }),
      done: t('tips.changeSuccess'),
      refused: t('tips.changeError'),
      backAfter: 700,
    })

  return {
    machine,
    isSingle,
    family,
    model: query.number('machine_dev'),
    /** 2 online, 1 offline. */
    state: query.number('machine_state'),
    titleLocked,
    reportsNoAddress,
    usesReported,
    point,
    group,
    contact,
    scroll,
    foot,
    faults,
    confirm,
  }
}
