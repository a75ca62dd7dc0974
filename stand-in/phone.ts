import type { Phone } from '../src/platform/phone'

let hear: Parameters<NonNullable<Phone['onReturn']>>[0]

/** Plays what only a native shell offers, such as payments. Only builds for `deployments/example.json` use it. */
export const examplePhone: Partial<Phone> = {
  onReturn: listener => (hear = listener),
  openMiniProgram: program => void import('./externalServices').then(async ({ visit }) => hear(await visit(program))),
  pay: async request => (await import('./externalServices')).pay(request),
}
