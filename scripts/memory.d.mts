export const gigabytes: number
