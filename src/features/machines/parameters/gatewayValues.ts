import type { Joined } from '@/api/records'

/** Whether a gateway's value means "on". 0, empty and missing mean "off", be it a number or a text. */
export const isOn = (value: unknown): boolean => Boolean(Number(value))

/** The values of a text such as "23,9". */
export const valuesOf = (text: Joined | null | undefined): string[] => (text ? String(text).split(',') : [])
