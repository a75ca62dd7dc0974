import type { InjectionKey } from 'vue'

/** The fields of a page that may hold what can't be sent; each tells so by the browser's `checkValidity`. */
export const pageFields: InjectionKey<Set<HTMLInputElement>> = Symbol('fields')
