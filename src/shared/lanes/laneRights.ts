import type { Right } from '@/session/menuTable'
import { checkOperatePermission } from '@/session/permission'

/** What leads to a machine's lanes and to its drinks: either is enough to change them. */
export const laneRights: readonly Right[] = ['channelList', 'recipeList']
/** Others read them, and find no way to an editor that could only refuse. */
export const mayChangeLanes = (): boolean => laneRights.some(checkOperatePermission)
