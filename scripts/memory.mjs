import { totalmem } from 'node:os'

/** The memory of the machine, or the limit of its container. */
export const gigabytes = Math.min(totalmem(), process.constrainedMemory() || Infinity) / 2 ** 30
