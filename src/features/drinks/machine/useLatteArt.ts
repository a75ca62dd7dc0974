import { computed, ref } from 'vue'
import { getLatteArtImgs, setLatteArtPrice } from '@/api/drinks'
import { uploads } from '@/api/uploads'
import { getMachineNew } from '@/api/machines'
import { orNone, type Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { laneRights } from '@/shared/lanes/laneRights'
import type { QueriedMachine } from '@/shared/machines/machineQuery'
import { byAmount, byPlace } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'

/** The slots for pictures, all empty. */
const noPictures = Array<string>(18).fill('')

interface Stored {
  /** Missing if the server returns no price. */
  price?: string
  pictures: string[]
}
/** State 0 means that there are no pictures. But if the machine `hadPictures`, it is a refusal. */
async function readArt({ machine_code, machine_id }: QueriedMachine, hadPictures?: boolean): Promise<Answer<Stored>> {
  const all = { keyword: '', machine_type: '', machine_group: '', machine_state: 0, page: 1 }
  const [paths, machines] = await Promise.all([
    orNone(getLatteArtImgs({ machine_code }), [], hadPictures),
    getMachineNew({ ...all, machine_id }),
  ])
  if (!machines.ok && machines.lost) return machines
  if (!paths.ok) return paths
  const price = machines.ok && machines.value.rows.find(row => sameId(row.machine_id, machine_id))?.stamp_price
  return {
    ...paths,
    value: {
      pictures: paths.value.some(Boolean) ? paths.value : noPictures,
      ...((price || price === 0) && { price: String(price) }),
    },
  }
}

/** The pictures that a coffee machine prints on the foam, and their price. */
export function useLatteArt(machine: QueriedMachine) {
  const { machine_code } = machine
  const form = useForm(
    { price: usePageQuery().text('latte') ?? '', pictures: noPictures },
    { price: byAmount, pictures: byPlace() },
  )
  const { values, take } = form
  const load = (): Promise<Answer<Stored>> => readArt(machine, value.value?.pictures.some(Boolean))
  const { value, isRead, read, scroll } = useRecord(load, take)
  async function reload() {
    const now = await load()
    if (now.ok) take((value.value = now.value))
    return now
  }

  /** The number of uploads in flight. */
  const sending = ref(0)
  async function upload(place: number, file: File) {
    sending.value++
    const answer = await uploads(file)
    sending.value--
    if (answer.ok) values.pictures[place] = answer.value
    return answer
  }

  const { save, faults, maySave } = useSave({ form, may: laneRights, changed: read })
  const confirm = () =>
    save({
      reload,
      checks: () => [
        !(values.price && Number(values.price) >= 0) && { text: t('pages.machine.latteArtPriceTip'), at: 'price' },
      ],
      indicator: true,
      send: () => setLatteArtPrice({ machine_code, stamp_price: values.price, stamp_pic: values.pictures.join() }),
      done: t('tips.operateSuccess'),
      refused: { text: t('tips.operateError'), icon: 'error' },
    })

  return {
    values,
    isRead,
    scroll,
    read,
    upload,
    isSending: computed(() => sending.value > 0),
    faults,
    maySave,
    confirm,
  }
}
export type LatteArt = ReturnType<typeof useLatteArt>
