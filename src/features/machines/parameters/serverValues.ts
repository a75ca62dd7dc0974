import type { Joined } from '@/api/records'

/** Whether a value from the server means "on". 0, "0", "" and a missing one mean "off". */
export const isOn = (value: unknown): boolean => Boolean(Number(value))

/** The values of a text such as "23,9". */
export const valuesOf = (text: Joined | null | undefined): string[] => (text ? String(text).split(',') : [])
