import { computed, ref, shallowRef } from 'vue'
import { changeChannelFormwork, getFormworkDetail } from '@/api/lanes'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { lanesOfTemplate, savedLanes, startLanes, turn, type TemplateLane } from './cabinetTemplate'

/** A template whose lanes are chosen on the grids of two cabinets. */
export function useCabinetTemplate() {
  const query = usePageQuery()
  const family = query.number('type') ?? 0
  const temp_id = query.number('formwork_id') ?? 0

  const name = ref('')
  const lanes = shallowRef<readonly TemplateLane[]>(startLanes(family))
  const { isRead, read, scroll } = useRecord(
    () => getFormworkDetail({ temp_id }),
    template => {
      name.value = template.temp_name
      lanes.value = lanesOfTemplate(template)
    },
  )
  if (temp_id) void read()

  const { save, faults, maySave } = useSave({ may: ['templateAdd', 'templateEdit'] })
  const confirm = () =>
    save({
      checks: [
        !name.value && { text: t('pages.machine.templateNameTip'), at: 'name' },
        !lanes.value.length && t('pages.machine.pleaseSelectChannel'),
      ],
      question: t(temp_id ? 'pages.machine.templateAddTip2' : 'pages.machine.templateAddTip1'),
      send: () => changeChannelFormwork({ temp_id, ...savedLanes(lanes.value), type: family, temp_name: name.value }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })

  return {
    family,
    name,
    lanes,
    turn: (numbers: readonly number[]) => void (lanes.value = turn(family, lanes.value, numbers)),
    /** Changes one lane. */
    change(changed: TemplateLane, to: TemplateLane) {
      lanes.value = lanes.value.map(lane => (lane === changed ? to : lane))
    },
    maySave,
    canSave: computed(() => !temp_id || isRead.value),
    // A new template has nothing to be read.
    scroll: computed(() => (temp_id ? scroll.value : {})),
    faults,
    confirm,
  }
}
