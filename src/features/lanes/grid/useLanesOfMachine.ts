import { computed } from 'vue'
import { getCargoWayListNew } from '@/api/lanes'
import { orNone } from '@/api/operation'
import { onPageShow } from '@/navigation/pageStack'
import { useMachineQuery } from '@/shared/machines/machineQuery'
import { useRecord } from '@/shared/page/useRecord'

/** The lanes of the machine in the address. `onLoad` runs after each successful load. */
export function useLanesOfMachine(onLoad?: () => void) {
  const machine = useMachineQuery()
  const { machine_id, machine_type, machine_dev } = machine
  const { value, read, scroll } = useRecord(() => orNone(getCargoWayListNew({ machine_id, machine_dev }), []), onLoad)
  onPageShow(() => void read())

  /** Adds the machine's family and model, which this list lacks. */
  const lanes = computed(() =>
    (value.value ?? []).map(lane => ({ ...lane, channel_device_type: machine_type, channel_device_dev: machine_dev })),
  )
  return { machine, lanes, scroll }
}
