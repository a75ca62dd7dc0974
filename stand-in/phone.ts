import type { Phone } from '../src/platform/phone'

/** What only a native shell has, for whoever tries the example in a browser: it lets him choose how each visit elsewhere ends. */
export const examplePhone: Partial<Phone> = {
  pay: async request => (await import('./elsewhere')).pay(request),
}
