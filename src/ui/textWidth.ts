let pen: CanvasRenderingContext2D | undefined

/** The width of a text in em, in the phone's bold font. */
export function widthOf(text: string): number {
  if (!pen) {
    pen = document.createElement('canvas').getContext('2d')!
    pen.font = `650 100px ${getComputedStyle(document.body).fontFamily}`
  }
  return pen.measureText(text.replace(/\d/g, '0')).width / 98 // at small sizes, a font may be a little wider
}

/** Whether a value is an amount, a count or a code, which must not wrap. */
export const isFigure = (value: unknown): boolean =>
  /^(?=.*\d)[\p{Script=Latin}\p{Sc}\d.,:%/+-]{1,20}$/u.test(String(value))
