import { computed } from 'vue'
import { getCollocation, type CollocationRecord } from '@/api/drinks'
import { allMachineDev } from '@/deployment/devices'
import { sameId } from '@/domain/records'
import { allMachines } from '@/shared/machines/machineSource'
import { pickMachines } from '@/shared/machines/pickMachines'
import { useReading } from '@/shared/page/useReading'
import type { LoadState } from '@/ui/loadState'
import { toast } from '@/ui/notice'
import type { PushForm } from './pushForm'

const families = [allMachineDev.coffeeType, allMachineDev.milkTeaType]

/** Chooses the machine and the drink of a push. */
export function usePushTarget(form: PushForm) {
  /** The drinks of a newly chosen machine. Those of the stored machine come with the push. */
  const newDrinks = useReading(async () => {
    const answer = await getCollocation({ code: form.target.code })
    if (!answer.ok && answer.msg) toast(answer.msg, { duration: 2000 })
    return answer
  })
  const drinks = computed(() => (form.target.code === undefined ? form.target.drinks : (newDrinks.value.value ?? [])))

  async function chooseMachine() {
    const { machine } = form.target
    const [chosen] = (await pickMachines({ chosen: [machine], limit: 1, families })) ?? []
    if (!chosen || sameId(chosen.machine_id, machine)) return
    form.target = { ...form.target, machine: chosen.machine_id, code: chosen.machine_code, drink: '' }
    void newDrinks.read()
  }

  const isPushed = (drink: CollocationRecord) => sameId(drink.coll_goods_id, form.target.drink)
  return {
    /** Missing until the operator's machines have loaded. */
    machineName: computed(
      () => allMachines.machines.value.find(({ machine_id }) => sameId(machine_id, form.target.machine))?.machine_title,
    ),
    chooseMachine,
    drinks,
    status: computed((): LoadState => (form.target.code === undefined ? 'ready' : newDrinks.status.value)),
    readDrinks: newDrinks.read,
    isPushed,
    /** Whether a drink is selected, which disables the others. */
    isChosen: computed(() => drinks.value.some(isPushed)),
    toggle(drink: CollocationRecord) {
      form.target = { ...form.target, drink: isPushed(drink) ? '' : drink.coll_goods_id }
    },
  }
}
