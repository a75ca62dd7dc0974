import type { Joined } from '@/api/records'

/** The gateway sends numbers and texts alike; 0, an empty text and nothing at all are "off". */
export const isOn = (value: unknown): boolean => Boolean(Number(value))

/** The values of a text like "23,9"; an empty one holds none. */
export const valuesOf = (text: Joined | null | undefined): string[] => (text ? String(text).split(',') : [])
