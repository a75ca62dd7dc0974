/** What a promotion or a gift runs on, by the number under which it is stored. */
export const ranges = { machines: 1, communities: 2 } as const
