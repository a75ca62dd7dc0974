import { totalmem } from 'node:os'

/** How much memory there is for everything that runs here. */
export const gigabytes = Math.min(totalmem(), process.constrainedMemory() || Infinity) / 2 ** 30
