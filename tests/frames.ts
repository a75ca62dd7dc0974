// Makes the browser draw frames as fast as it can, since tests mostly wait for those. So don't count frames to let time pass: wait for a
// time, or for what is to be seen.
const [ask, cancel] = [window.requestAnimationFrame.bind(window), window.cancelAnimationFrame.bind(window)]
/** Those that somebody waits for, in the app or in a story. */
const asked = new Set<number>()

/** Nobody looks at the app, so the browser need not paint it. */
;(frameElement as HTMLElement).style.opacity = '0'

/** Changes in each frame: the browser takes a sixtieth of a second for one in which nothing does. */
const { body } = parent.document
const dot = body.querySelector<HTMLElement>(':scope > i') ?? body.appendChild(parent.document.createElement('i'))
dot.style.cssText = 'position: fixed; top: 0; width: 1px; height: 1px; background: black; will-change: opacity'

let latest = 0
window.requestAnimationFrame = draw => {
  const id = ask(now => {
    asked.delete(id)
    if (now !== latest) dot.style.opacity = dot.style.opacity === '0.5' ? '0.6' : '0.5'
    latest = now
    draw(now)
  })
  asked.add(id)
  return id
}
window.cancelAnimationFrame = id => {
  asked.delete(id)
  cancel(id)
}

/** Whether something waits for the next frame. */
export const isDrawing = (): boolean => asked.size > 0
/** Resolves as the browser is about to draw again. */
export const frame = (): Promise<unknown> => new Promise(resolve => requestAnimationFrame(resolve))
