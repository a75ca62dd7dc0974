import type { Phone } from '../src/platform/phone'

let hear: Parameters<NonNullable<Phone['onReturn']>>[0]

/** What only a native shell has, for whoever tries the example in a browser: it lets him choose how each visit elsewhere ends. */
export const examplePhone: Partial<Phone> = {
  onReturn: listener => (hear = listener),
  openMiniProgram: program => void import('./elsewhere').then(async ({ visit }) => hear(await visit(program))),
  pay: async request => (await import('./elsewhere')).pay(request),
}
