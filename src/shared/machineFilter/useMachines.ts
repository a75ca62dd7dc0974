import { ref, shallowRef } from 'vue'
import { getServiceList } from '@/api/administration'
import { getMachine, getMahicneGroupList, getPlaceList, type MachineRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'
import { getReplenishStaff } from '@/api/restocking'
import { sameId } from '@/domain/records'
import { onPageHide, onPageShow } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { loading as showLoading } from '@/ui/notice'
import { withNames, type Machine, type Owners } from './machines'

/** The platform's show account: each of its machines counts as online. */
const showAccount = 622

/** Whose machines the signed-in user sees: an operator's own, or those given to a clerk. */
export function machineOwner() {
  const { agent_id, staff_id, identity } = agent.agent_info
  return { agent_id: identity === 1 ? agent_id : staff_id, wx_os: identity }
}

export interface MachineSource {
  /** Asks for the machines; without it all of the account come. */
  load?: () => Promise<Answer<MachineRecord[]>>
  /** Leaves machines out or marks some, each time they come. */
  prepare?: (machines: MachineRecord[]) => (MachineRecord & { checked?: boolean })[]
}

/**
 * All machines at once, then the lists that name their places, groups, clerks and contacts, one request after the other,
 * each time the page is shown. A list that the server refuses is passed over; when no reply comes, the rest is left out.
 */
export function useMachines({
  load = () => getMachine(machineOwner()),
  prepare = machines => machines,
}: MachineSource) {
  const machines = shallowRef<readonly Machine[]>([])
  const owners = shallowRef<Owners>({ places: [], groups: [], clerks: [], contacts: [] })
  const loading = ref(false)
  const finished = ref(false)
  const refresh = ref(false)
  const failed = ref(false)
  let latest = 0
  let endLoading = () => {}

  /** The reply to a question of this round; undefined when the round is over. */
  async function reply<T>(round: number, ask: () => Promise<Answer<T>>): Promise<Answer<T> | undefined> {
    const answer = await ask()
    if (round !== latest) return undefined
    // The page aborts every request of the app when it reloads its rows, and this one is still wanted.
    if (answer.lost === 'aborted') return reply(round, ask)
    return answer.lost ? undefined : answer
  }

  async function learn<Name extends keyof Owners>(round: number, name: Name, ask: () => Promise<Answer<Owners[Name]>>) {
    const answer = await reply(round, ask)
    if (answer?.ok) {
      owners.value = { ...owners.value, [name]: answer.value }
      machines.value = withNames(machines.value, owners.value)
    }
    return Boolean(answer)
  }

  async function learnOwners(round: number) {
    const { agent_id, account_level = 1 } = agent.agent_info
    const place_id = account_level > 1 ? -1 : ''
    return (
      (await learn(round, 'places', () => getPlaceList({ agent_id }))) &&
      (await learn(round, 'groups', () => getMahicneGroupList({ agent_id, place_id }))) &&
      (await learn(round, 'clerks', () => getReplenishStaff({ agent_id }))) &&
      (await learn(round, 'contacts', () => getServiceList({ agent_id })))
    )
  }

  async function reload() {
    const round = ++latest
    failed.value = false
    loading.value = !refresh.value && !machines.value.length
    const answer = await reply(round, load)
    if (round !== latest) return
    endLoading()
    loading.value = refresh.value = false
    failed.value = !answer && !machines.value.length
    if (!answer) return
    finished.value = true
    if (answer.ok) {
      const came = sameId(machineOwner().agent_id, showAccount)
        ? answer.value.map(machine => ({ ...machine, machine_off_state: 2, machine_state: 2 }))
        : answer.value
      machines.value = withNames(prepare(came), owners.value)
    } else if (answer.state === 0) machines.value = [] // there are none
    await learnOwners(round)
  }

  onPageShow(() => {
    endLoading = showLoading() // not at each reload: it would take the place of the toast that says why
    void reload()
  })
  onPageHide(() => {
    latest++
    endLoading()
  })
  return { machines, owners, loading, finished, refresh, failed, reload }
}
