import { computed, ref, watch } from 'vue'
import { machineFamilies } from '@/domain/machineFamilies'
import { t } from '@/language'
import { onPageHide, onPageShow } from '@/navigation/pageStack'
import { editorOf } from '@/shared/drinks/editors'
import { useMachineQuery } from '@/shared/machines/machineQuery'
import { tell } from '@/ui/overlay/dialog'
import { hasBase } from './machineLanes'
import { useLatteArt } from './useLatteArt'
import { useMachineDrinks } from './useMachineDrinks'
import { useMachineLanes } from './useMachineLanes'

/** The tabs of a machine that mixes drinks. Each reloads when it is shown. */
export function useMachineTabs() {
  const machine = useMachineQuery()
  const { machine_type, machine_dev } = machine
  const { latteArtPrice } = editorOf('machine', machine_type, machine_dev)
  const lanes = useMachineLanes(machine)
  const drinks = useMachineDrinks(machine)
  const latteArt = useLatteArt(machine)

  const current = ref(0)
  const read = () => void [lanes.read, drinks.reload, latteArt.read][current.value]!()
  onPageShow(read)
  function turnTo(tab: number) {
    current.value = tab
    read()
  }

  /** Whether to open the drinks tab once the lanes have loaded. A milk-tea machine shows it only if it has a base lane. */
  const wantsDrinks = ref(false)
  const forget = () => void (wantsDrinks.value = false)
  onPageHide(forget)
  watch([wantsDrinks, lanes.reading], () => {
    if (!wantsDrinks.value || lanes.reading.value) return
    forget()
    if (!lanes.isKnown.value) return
    if (hasBase(lanes.sections.value.real, machine_dev)) turnTo(1)
    else void tell(t('pages.machine.unbindBaseMaterial'))
  })

  return {
    titles: computed(() => [
      t('operate.channelList'),
      t('operate.recipeList'),
      ...(latteArtPrice ? [t('pages.machine.latteArt')] : []),
    ]),
    tab: computed({
      get: () => current.value,
      set(tab) {
        forget()
        if (tab !== 1 || machine_type !== machineFamilies.milkTeaType) return turnTo(tab)
        if (!lanes.isKnown.value && !lanes.reading.value) void lanes.read()
        wantsDrinks.value = true
      },
    }),
    lanes: {
      ...lanes,
      copy() {
        forget()
        lanes.copy()
      },
    },
    drinks,
    latteArt,
  }
}
