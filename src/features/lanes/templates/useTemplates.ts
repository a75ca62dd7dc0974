import { ref } from 'vue'
import { getChannelFormworkList, statusChannelFormwork, stopFormwork, type ListedTemplate } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'
import { matchesSearch } from '@/domain/search'
import { question, t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'
import { tell } from '@/ui/overlay/dialog'
import { hasGrid, isInEffect, templateKinds } from './templateKinds'

const cabinetEditor = 'managementItem_5/formworkDetail/formworkDetail'
const weighingEditor = 'managementItem_5/formworkDetail/weighFormwork'

export function useTemplates() {
  const list = useWholeList<ListedTemplate>({
    load: () => getChannelFormworkList(),
    idOf: template => template.temp_id,
    matches: (template, text) => matchesSearch(template.temp_name, text),
    // Tabs: 0 all, 1 in effect (status 2), 2 stopped (status 1).
    inTab: ({ temp_status }, tab) => !tab || Number(temp_status) === (tab === 1 ? 2 : 1),
  })
  onPageShow(() => void list.reload())
  void tell(t('pages.machine.addMachineTemplateTip'))

  const { save } = useSave({ changed: () => list.reload() })
  const setStatus = (temp_id: ListedTemplate['temp_id'], status: number) => ({
    send: () => statusChannelFormwork({ temp_id, status }),
    refused: t('tips.operateError'),
  })

  const { sheet, openerOf } = useRowActions<ListedTemplate>(
    template => template.temp_name,
    template => {
      const { temp_id, temp_name, temp_type_id, machine_id } = template
      const change = (saving: Saving<void>) =>
        save({ called: temp_name, rows: [temp_id], done: t('tips.operateSuccess'), ...saving })
      return [
        {
          title: t('common.edit'),
          right: 'templateEdit',
          run: () =>
            hasGrid(template)
              ? nav.open(cabinetEditor, { formwork_id: temp_id, type: temp_type_id })
              : nav.open(weighingEditor, { formwork_id: temp_id }),
        },
        {
          title: t('pages.machine.addMachine'),
          right: 'distributionEquipment',
          run: () =>
            nav.open('managementItem_5/channelFormwork/formworkMachine', {
              formwork_id: temp_id,
              select_machine: machine_id,
              machine_type: temp_type_id,
            }),
        },
        isInEffect(template)
          ? {
              title: t('pages.machine.stopUse'),
              right: 'freightChannelTemplate',
              danger: true,
              run: () =>
                change({
                  question: question('pages.machine.stopUse'),
                  danger: true,
                  send: () => stopFormwork({ id: temp_id }),
                }),
            }
          : {
              title: t('pages.machine.takeEffect'),
              right: 'freightChannelTemplate',
              run: () => change(setStatus(temp_id, 2)),
            },
        {
          title: t('common.delete'),
          right: 'templateDelete',
          danger: true,
          run: () =>
            change({
              question: question('common.delete'),
              danger: true,
              ...setStatus(temp_id, -1),
            }),
        },
      ]
    },
    row => row.temp_id,
  )

  const adding = ref(false)
  function add(kind: number) {
    adding.value = false
    const { family } = templateKinds[kind]!
    void (family === machineFamilies.weightType ? nav.open(weighingEditor) : nav.open(cabinetEditor, { type: family }))
  }
  return { ...list, sheet, openerOf, adding, add }
}
