import { computed, ref, shallowRef } from 'vue'
import { changeWeighFormwork, getFormworkDetail } from '@/api/lanes'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { newWeighingTemplate, savedDoors, weighingTemplateOf, type Tray } from './weighingTemplate'

/** The template of a weighing cabinet: its door locks, and what each tray behind them holds. */
export function useWeighingTemplate() {
  const temp_id = usePageQuery().number('formwork_id') ?? 0
  const name = ref('')
  const template = shallowRef(newWeighingTemplate)
  const trays = computed({
    get: () => template.value.trays,
    set: trays => void (template.value = { ...template.value, trays }),
  })
  const { isRead, read, scroll } = useRecord(
    () => getFormworkDetail({ temp_id }),
    saved => {
      name.value = saved.temp_name
      template.value = weighingTemplateOf(saved)
    },
  )
  if (temp_id) void read()

  const { save, faults, maySave } = useSave({ may: ['templateAdd', 'templateEdit'] })
  const confirm = () =>
    save({
      checks: [!name.value && { text: t('pages.machine.templateNameTip'), at: 'name' }],
      indicator: true,
      send: () =>
        changeWeighFormwork({
          temp_id,
          temp_name: name.value,
          ...savedDoors(template.value),
          channel_id: trays.value.map(tray => tray.shown).join(','),
          channel_capacity: trays.value.map(tray => tray.capacity).join(','),
        }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })

  return {
    name,
    template,
    trays,
    /** Changes one tray. */
    change(changed: Tray, to: Partial<Tray>) {
      trays.value = trays.value.map(tray => (tray === changed ? { ...tray, ...to } : tray))
    },
    maySave,
    canSave: computed(() => !temp_id || isRead.value),
    // A new template has nothing to be read.
    scroll: computed(() => (temp_id ? scroll.value : {})),
    faults,
    confirm,
  }
}
