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
} satisfies Partial<PageLoaders>
