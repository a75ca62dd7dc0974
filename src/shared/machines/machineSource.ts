import { computed, ref, shallowRef, watch } from 'vue'
import { getServiceList } from '@/api/administration'
import { getMachine, getPlaceList, type MachineRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'
import { abortable } from '@/api/request'
import { getReplenishStaff } from '@/api/restocking'
import { sameId } from '@/domain/records'
import { locale } from '@/language'
import { agent } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { useUpToDate } from '@/shared/page/useUpToDate'
import type { LoadState } from '@/ui/loadState'
import { getGroups, withNames, type Machine, type Lookups } from './machineLookups'

/** The platform's demo account. All its machines count as online. */
const demoAccount = 622

/** The account's places, groups, clerks and contacts, shared by the whole app. */
export const lookups = shallowRef<Lookups>({})

/** Loads `lookups`, one list after the other, until a reply is lost. */
async function refreshLookups() {
  endLookups?.()
  let abort = () => {}
  const end = () => abort()
  endLookups = end
  async function loadLookup<Name extends keyof Lookups>(
    name: Name,
    ask: () => Promise<Answer<NonNullable<Lookups[Name]>>>,
  ): Promise<boolean> {
    const asked = abortable(ask, { spared: true })
    abort = asked.end
    const answer = await asked.answer
    if (endLookups !== end || answer.lost) return false
    const now = answer.ok ? answer.value : answer.state === 0 ? [] : lookups.value[name]
    // Replacing a list by an equal one would recompute all machines.
    if (JSON.stringify(now) !== JSON.stringify(lookups.value[name])) lookups.value = { ...lookups.value, [name]: now }
    return true
  }
  void (
    (await loadLookup('places', () => getPlaceList())) &&
    (await loadLookup('groups', getGroups)) &&
    (await loadLookup('clerks', () => getReplenishStaff())) &&
    (await loadLookup('contacts', () => getServiceList()))
  )
  if (endLookups === end) endLookups = undefined
}
/** Aborts the load in flight. */
let endLookups: (() => void) | undefined

/** Reloads `lookups`, unless that is in flight. */
export function readLookups() {
  if (!endLookups) void refreshLookups()
}

/** "none": an empty list, or state 0, which may also be a refusal. */
type Outcome = 'read' | 'none' | 'failed'

/** A list of machines that loads in one request. */
export function machineSource(load: () => Promise<Answer<readonly MachineRecord[]>>) {
  const machines = shallowRef<readonly Machine[]>([])
  watch([lookups, locale], () => void (machines.value = withNames(machines.value, lookups.value)))
  const isRead = ref(false)
  const failed = ref(false)
  let end = () => {}
  const nothing = Promise.resolve<Outcome>('failed')
  let latest = nothing

  /** Reloads the machines. Resolves with the outcome of the latest load. */
  const refresh = (byItself = false): Promise<Outcome> => (latest = ask(byItself))
  async function ask(byItself: boolean): Promise<Outcome> {
    end()
    failed.value &&= byItself
    const asked = abortable(load, { spared: true })
    const mine = (end = asked.end)
    const answer = await asked.answer
    if (mine !== end) return latest // superseded
    const isNone = !answer.ok && answer.state === 0
    failed.value = !answer.ok && !isNone
    if (!answer.lost) void refreshLookups()
    if (failed.value) return 'failed'
    const came = answer.ok ? answer.value : []
    const shown = sameId(agent.agent_info.agent_id, demoAccount)
      ? came.map(machine => ({ ...machine, machine_off_state: 2, machine_state: 2 }))
      : came
    machines.value = withNames(shown, lookups.value)
    isRead.value = true
    return came.length ? 'read' : 'none'
  }
  return {
    machines,
    status: computed((): LoadState => (isRead.value ? 'ready' : failed.value ? 'failed' : 'loading')),
    /** The last load failed, so the machines are stale. */
    isOld: computed(() => isRead.value && failed.value),
    refresh,
    /** The code of the machine that a filter has selected. */
    codeOf: (chosen: number | string | undefined) =>
      chosen === undefined ? undefined : machines.value.find(one => sameId(one.machine_id, chosen))?.machine_code,
    forget() {
      end()
      end = () => {}
      latest = nothing
      machines.value = []
      isRead.value = failed.value = false
    },
  }
}
export type MachineSource = ReturnType<typeof machineSource>

/** Returns `refresh` for a page, with retries in the background. */
export function useMachineReading(source: MachineSource) {
  const upToDate = useUpToDate(read)
  async function read(byItself = false) {
    upToDate.begin(() => source.status.value === 'ready', byItself)
    const outcome = await source.refresh(byItself)
    upToDate.end({ ok: outcome !== 'failed', lost: 'failed' }, source.isOld.value)
    return outcome
  }
  return read
}

/** Whether the account has machines of its own, by its `staff_id`: a clerk, or an account of level 4. */
export const hasOwnMachines = (): boolean =>
  agent.agent_info.identity !== 1 && Boolean(Number(agent.agent_info.staff_id))

/** Loads the operator's machines. A sub-account may get only some of them. */
export const getFleet = () => getMachine({ agent_id: agent.agent_info.agent_id, wx_os: 1 })
const getOwnMachines = () => getMachine({ agent_id: agent.agent_info.staff_id, wx_os: agent.agent_info.identity })

/** All machines of the account, shared by the whole app. */
export const allMachines = machineSource(() => (hasOwnMachines() ? getOwnMachines() : getFleet()))

const fleet = machineSource(getFleet)
/** All machines of the operator, even if the account has its own. */
export const operatorMachines = (): MachineSource => (hasOwnMachines() ? fleet : allMachines)

onSessionEnd(() => {
  allMachines.forget()
  fleet.forget()
  endLookups?.()
  endLookups = undefined
  lookups.value = {}
})
