import { toRefs } from 'vue'
import { changeChannelFormwork, getFormworkDetail } from '@/api/lanes'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { lanesOfTemplate, mergedLanes, savedLanes, startLanes, toggle, type TemplateLane } from './cabinetTemplate'

/** Edits a template whose lanes are selected on the grids of two cabinets. */
export function useCabinetTemplate() {
  const query = usePageQuery()
  const family = query.number('type') ?? 0
  const temp_id = query.number('formwork_id') ?? 0

  const form = useForm<{ name: string; lanes: readonly TemplateLane[] }>(
    { name: '', lanes: startLanes(family) },
    { lanes: mergedLanes(family) },
  )
  const { name, lanes } = toRefs(form.values)
  const { scroll, foot, faults, save } = useEditor({
    form,
    load: () => getFormworkDetail.lanes({ temp_id }),
    fill: template => ({ name: template.temp_name, lanes: lanesOfTemplate(template) }),
    isNew: !temp_id,
    called: () => name.value,
    may: temp_id ? 'templateEdit' : 'templateAdd',
  })

  const confirm = () =>
    save({
      checks: () => [
        !name.value && { text: t('pages.machine.templateNameTip'), at: 'name' },
        !lanes.value.length && t('pages.machine.pleaseSelectChannel'),
      ],
      question: t(temp_id ? 'pages.machine.templateAddTip2' : 'pages.machine.templateAddTip1'),
      send: () => changeChannelFormwork({ temp_id, ...savedLanes(lanes.value), type: family, temp_name: name.value }),
      creates: !temp_id,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })

  return {
    family,
    name,
    lanes,
    toggle: (numbers: readonly number[]) => void (lanes.value = toggle(family, lanes.value, numbers)),
    change(changed: TemplateLane, to: TemplateLane) {
      lanes.value = lanes.value.map(lane => (lane === changed ? to : lane))
    },
    scroll,
    foot,
    faults,
    confirm,
  }
}
