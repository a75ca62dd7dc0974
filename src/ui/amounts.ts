let pen: CanvasRenderingContext2D | undefined

/** How wide an amount is drawn, in ems of its own size, whatever font the phone has. */
export function widthOf(amount: string): number {
  if (!pen) {
    pen = document.createElement('canvas').getContext('2d')!
    pen.font = `650 100px ${getComputedStyle(document.body).fontFamily}`
  }
  return pen.measureText(amount.replace(/\d/g, '0')).width / 98 // a font may set small sizes a little wider
}

/** Whether a value is an amount, a count or a code, which never breaks; other texts may, wherever they have to. */
export const isFigure = (value: unknown): boolean =>
  /^(?=.*\d)[\p{Script=Latin}\p{Sc}\d.,:%/+-]{1,20}$/u.test(String(value))
