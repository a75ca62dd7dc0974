import { post } from './operation'

/** Succeeds when a machine is near or past the end of its service period. */
export const checkTimeLimit = post('/nomall/cardc/machine_check', 'agent_id')
