import { post } from './operation'

/** Binds the machine whose code was scanned to the operator. */
export const scanBindMachine = post('/nomall/template/machine_bind', 'agent_id code')
