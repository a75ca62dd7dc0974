/** A size in design units (the screen is 750 of them wide) as a CSS length. */
export const units = (size: number | string): string => `calc(var(--u) * ${Number(size) || 0})`

/** A CSS value in which "20rpx" stands for 20 design units. */
export const withUnits = (value: string): string => value.replace(/(-?[\d.]+)rpx/g, (_, size: string) => units(size))

/** Design sizes of a 375 × 667 screen on this one, whole. `widthOnly`: both follow the width. */
export function adaptWindow(width: number, height: number, widthOnly = false): { w: number; y: number } {
  const w = Math.trunc((innerWidth * width) / 375)
  return { w, y: widthOnly ? w : Math.trunc((innerHeight * height) / 667) }
}

/** How a part scrolls by itself: at once for who wants less motion. */
export const gliding = (): ScrollBehavior =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth'
