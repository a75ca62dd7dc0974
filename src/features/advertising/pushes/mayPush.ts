import type { Grant } from '@/session/menuTable'

/** Pushes have no rights of their own: access to the page of ad plans allows everything. */
export const mayPush: Grant = 'advertisementList'
