import { t } from '@/language'

export interface IceCreamTexts {
  work_mode: { mode: string[] }
  energy_saving: { title: string; time_title: string }
  ice_hardness: { title: string; hardness: string[] }
  out_order: { title: string; order: string[] }
  material_down_time: { title: string; out_material: string[] }
  collocate_num: string
}
export interface JuiceTexts {
  disinfect: { title: string; time_title: string }
  clean: { title: string; clean_mode: [byCups: string, byMinutes: string] }
  cup_num_txt: string
  min_num_txt: string
  collection_time: string
}

const numbered = (
  key: 'own.IceParaMessage.hardnessLevel' | 'own.IceParaMessage.outputOrder' | 'own.IceParaMessage.material',
  count: number,
) => Array.from({ length: count }, (_, at) => t(key, [at + 1]))

export const iceCreamTexts = (): IceCreamTexts => ({
  work_mode: { mode: [t('pages.machine.normal'), t('pages.machine.energySaving'), t('pages.machine.outdoor')] },
  energy_saving: { title: t('own.IceParaMessage.energySavingMode'), time_title: t('pages.advertisement.timeRange') },
  ice_hardness: { title: t('own.IceParaMessage.hardness'), hardness: numbered('own.IceParaMessage.hardnessLevel', 5) },
  out_order: { title: t('pages.machine.addSquence'), order: numbered('own.IceParaMessage.outputOrder', 2) },
  material_down_time: {
    title: t('own.IceParaMessage.outputTime'),
    out_material: numbered('own.IceParaMessage.material', 6),
  },
  collocate_num: t('own.IceParaMessage.collocationNum'),
})

export const juiceTexts = (): JuiceTexts => ({
  disinfect: { title: t('own.JuiceParaMessage.disinfect'), time_title: t('pages.advertisement.timeRange') },
  clean: {
    title: t('own.JuiceParaMessage.autoClean'),
    clean_mode: [t('own.JuiceParaMessage.cleanByCup'), t('own.JuiceParaMessage.cleanByMinute')],
  },
  cup_num_txt: t('own.unit.cups'),
  min_num_txt: t('own.unit.minutes'),
  collection_time: t('own.JuiceParaMessage.collectionTime'),
})
