import type { TextKey } from '@/language'
import type { PagePath } from '@/navigation/pages'
import { menuTable } from '@/session/menuTable'
import { arrToTree, isInMenu } from '@/session/permission'
import type { store } from '@/session/store'

interface Entry {
  /** The right that it comes with; empty: everybody has it. */
  key: string
  title: TextKey
  image: string
  /** What a tap does: open a page, or scan. */
  url: PagePath | 'scan_bind_machine' | 'scan_cancel' | ''
}
export interface Module {
  key: string
  title: TextKey
  managementList: Entry[]
}

/** What can be done by scanning, behind the page that it belongs to. */
const scans: Partial<Record<string, Omit<Entry, 'key'>>> = {
  equipmentList: { title: 'pages.machine.bindMachine', image: '/tolvoImg/item_37.png', url: 'scan_bind_machine' },
  offlineCoupon: { title: 'own.management.voidCode', image: '/tolvoImg/item_37.png', url: 'scan_cancel' },
}

/** The menu's groups with their pages. The lane templates are missing: only home asks for their access code. */
export const catalogue: readonly Module[] = arrToTree(
  menuTable.filter(node => node.type === 'menu' && node.key !== 'freightChannelTemplate'),
).map(group => ({
  key: group.key,
  title: group.i18nKey,
  managementList: group.children.flatMap(({ key, i18nKey, img, minPath }) => {
    const page: Entry = { key, title: i18nKey, image: img, url: minPath }
    return scans[key] ? [page, { key, ...scans[key] }] : page
  }),
}))

/** What an account with these rights sees. A group needs its own right, and an entry that shows. */
export function shownModules(modules: readonly Module[], rights: typeof store.ruleArr): readonly Module[] {
  const holds = (key: string) => rights === 'agent' || rights.includes(key)
  return modules
    .filter(group => holds(group.key))
    .map(group => ({
      ...group,
      managementList: group.managementList.filter(({ key }) => !key || (holds(key) && isInMenu(key))),
    }))
    .filter(group => group.managementList.length)
}
