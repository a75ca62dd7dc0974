import type { PageLoaders } from '@/navigation/pageStack'

export const lanePages = {
  'managementItem_5/machineChannel/machineChannel': () => import('./grid/MachineLanesPage.vue'),
  'managementItem_5/machineChannel/machineChannelStock': () => import('./grid/MachineStockPage.vue'),
  'managementItem_5/machineChannel/remoteShipment': () => import('./dispensing/RemoteDispensingPage.vue'),
  'managementItem_5/machineChannel/machine': () => import('./machines/LaneMachinesPage.vue'),
  'managementItem_5/machineFollow/machine': () => import('./progress/FollowedMachinesPage.vue'),
  'managementItem_5/machineFollow/follow': () => import('./progress/MachineProgressPage.vue'),
  'managementItem_5/changeGoods/changeGoods': () => import('./goodsPicker/GoodsPickerPage.vue'),
  'managementItem_5/channelDetail/channelDetail': () => import('./editor/LaneEditorPage.vue'),
  'managementItem_5/channelFormwork/channelFormwork': () => import('./templates/TemplatesPage.vue'),
  'managementItem_5/formworkDetail/formworkDetail': () => import('./templates/CabinetTemplatePage.vue'),
  'managementItem_5/formworkDetail/weighFormwork': () => import('./templates/WeighingTemplatePage.vue'),
  'managementItem_5/formworkDetail/formworkSample': () => import('./templates/TemplateExamplePage.vue'),
  'managementItem_5/channelFormwork/formworkMachine': () => import('./templates/TemplateMachinesPage.vue'),
} satisfies Partial<PageLoaders>
