import type { Right } from '@/session/menuTable'
import { checkOperatePermission } from '@/session/permission'

/** The rights to open a machine's lanes and its drinks. Either of them allows changing both. */
export const laneRights: readonly Right[] = ['channelList', 'recipeList']
export const mayChangeLanes = (): boolean => laneRights.some(checkOperatePermission)
