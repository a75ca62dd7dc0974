/** Scales a size on a 375 × 667 screen to this window, in whole px. With `widthOnly`, `y` equals `w`. */
export function adaptWindow(width: number, height: number, widthOnly = false): { w: number; y: number } {
  const w = Math.trunc((innerWidth * width) / 375)
  return { w, y: widthOnly ? w : Math.trunc((innerHeight * height) / 667) }
}

/** Smooth scrolling, unless the user prefers reduced motion. */
export const scrollBehavior = (): ScrollBehavior =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth'
