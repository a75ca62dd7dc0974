import { computed, toRefs } from 'vue'
import { changeWeighFormwork, getFormworkDetail } from '@/api/lanes'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { mergedWeighing, newWeighingTemplate, savedDoors, weighingTemplateOf, type Tray } from './weighingTemplate'

export function useWeighingTemplate() {
  const temp_id = usePageQuery().number('formwork_id') ?? 0
  const form = useForm({ name: '', template: newWeighingTemplate }, { template: mergedWeighing })
  const { name, template } = toRefs(form.values)
  const trays = computed({
    get: () => template.value.trays,
    set: trays => void (template.value = { ...template.value, trays }),
  })
  const { scroll, foot, faults, save } = useEditor({
    form,
    load: () => getFormworkDetail.trays({ temp_id }),
    fill: saved => ({ name: saved.temp_name, template: weighingTemplateOf(saved) }),
    isNew: !temp_id,
    called: () => name.value,
    may: temp_id ? 'templateEdit' : 'templateAdd',
  })

  const confirm = () =>
    save({
      checks: () => [!name.value && { text: t('pages.machine.templateNameTip'), at: 'name' }],
      indicator: true,
      send: () =>
        changeWeighFormwork({
          temp_id,
          temp_name: name.value,
          ...savedDoors(template.value),
          channel_id: trays.value.map(tray => tray.shown).join(','),
          channel_capacity: trays.value.map(tray => tray.capacity).join(','),
        }),
      creates: !temp_id,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })

  return {
    name,
    template,
    trays,
    change(changed: Tray, capacity: number) {
      trays.value = trays.value.map(tray => (tray === changed ? { ...tray, capacity } : tray))
    },
    scroll,
    foot,
    faults,
    confirm,
  }
}
