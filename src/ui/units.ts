/** Design sizes of a 375 × 667 screen on this one, whole. `widthOnly`: both follow the width. */
export function adaptWindow(width: number, height: number, widthOnly = false): { w: number; y: number } {
  const w = Math.trunc((innerWidth * width) / 375)
  return { w, y: widthOnly ? w : Math.trunc((innerHeight * height) / 667) }
}

/** How a part scrolls by itself: at once for who wants less motion. */
export const gliding = (): ScrollBehavior =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth'
