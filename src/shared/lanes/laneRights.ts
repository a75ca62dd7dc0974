import type { Right } from '@/session/menuTable'

/** What leads to a machine's lanes and to its drinks: either is enough to change them. */
export const laneRights: readonly Right[] = ['channelList', 'recipeList']
