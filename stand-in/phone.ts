import type { Phone } from '../src/platform/phone'

let hear: Parameters<NonNullable<Phone['onReturn']>>[0]

/** Plays what only a native shell has, such as a payment, and lets the user choose how it ends. Part of the example's build alone. */
export const examplePhone: Partial<Phone> = {
  onReturn: listener => (hear = listener),
  openMiniProgram: program => void import('./elsewhere').then(async ({ visit }) => hear(await visit(program))),
  pay: async request => (await import('./elsewhere')).pay(request),
}
