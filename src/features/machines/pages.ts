/*
 * Maps the path of each machine page to a function that imports its component, so the page's code
 * can be loaded when it is needed. The paths are the ones passed to `nav.open`, for example in
 * `machineActions`, so a renamed key must be changed there too. Path and folder names differ:
 * 'setMachineMessage' leads to `./information`.
 */
import type { PageLoaders } from '@/navigation/pageStack'

/**
 * `satisfies` checks the entries but keeps the object's exact keys in its type; `Partial` allows
 * it to cover only some pages.
 */
export const machinePages = {
  'managementItem_12/salesPromotionAdd/salesSelectEquip': () => import('./select/SelectMachinesPage.vue'),
  'managementItem_2/machineList/mikeTeaMachine': () => import('./copy/CopyToMachinesPage.vue'),
  'managementItem_2/staffMachine/staffMachine': () => import('./clerk/ClerkMachinesPage.vue'),
  'managementItem_2/staffMachine/machineRepOrder': () => import('./clerk/MachineOrdersPage.vue'),
  'managementItem_2/machineList/machineList': () => import('./list/MachineListPage.vue'),
  'managementItem_2/machineGroup/machineGroup': () => import('./groups/MachineGroupsPage.vue'),
  'managementItem_2/paraMessage/paraMessage': () => import('./parameters/MachineParametersPage.vue'),
  'managementItem_2/remoteControl/remoteControl': () => import('./remoteControl/RemoteControlPage.vue'),
  'managementItem_2/gameSetting/gameSetting': () => import('./game/GameSettingsPage.vue'),
  'managementItem_2/setMachineMessage/setMachineMessage': () => import('./information/MachineInformationPage.vue'),
  'managementItem_2/setMachineMessage/machineScanExample': () => import('./information/ScanExamplePage.vue'),
  'managementItem_2/replenish/machine': () => import('./restocking/MachinesToRestockPage.vue'),
  'managementItem_2/replenish/machineCargoWay': () => import('./restocking/LanesToRestockPage.vue'),
  'managementItem_2/replenish/replenishOperate': () => import('./restocking/RestockLanePage.vue'),
} satisfies Partial<PageLoaders>
