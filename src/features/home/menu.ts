import { menuPage, menuTable, type MenuNode } from '@/session/menuTable'
import { arrToTree, isGranted, isInMenu, isMainAccount } from '@/session/permission'

/** Entries that only the home page has. They come with the right to the machine list. */
const ownEntries = [
  menuPage(1001, '2-4', 'bindMachine', 'pages.machine.bindMachine', '', 37),
  menuPage(1002, '2-5', 'goodsStock', 'menu.goodsStock', '/managementItem_2/machineList/machineList?type=stock', 22),
]

export function homeMenu() {
  const granted: MenuNode[] = menuTable.filter(node => node.type === 'menu' && isGranted(node) && isInMenu(node.key))
  return arrToTree(
    isMainAccount()
      ? [...granted, ...ownEntries]
      : granted.flatMap(node => (node.key === 'equipmentList' ? [node, ...ownEntries] : node)),
  ).map(({ children, ...group }) => ({
    ...group,
    entries: children.map(({ key, i18nKey, img, minPath }) => ({ key, title: i18nKey, image: img, minPath })),
  }))
}
export type HomeEntry = ReturnType<typeof homeMenu>[number]['entries'][number]
