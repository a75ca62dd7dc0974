import type { Grant } from '@/session/menuTable'

/** Pushes have no rights of their own: whoever was given the page of the ad plans does everything. */
export const mayPush: Grant = 'advertisementList'
