// Makes the browser render frames as fast as it can, since tests mostly wait for them. So a number
// of frames is no measure of time.
const [ask, cancel] = [window.requestAnimationFrame.bind(window), window.cancelAnimationFrame.bind(window)]
const asked = new Set<number>()

/** Saves the browser from painting the app. */
;(frameElement as HTMLElement).style.opacity = '0'

/** A dot that changes in each frame. Without a change, a frame would take 1/60 s. */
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

export const isDrawing = (): boolean => asked.size > 0
export const frame = (): Promise<unknown> => new Promise(resolve => requestAnimationFrame(resolve))
