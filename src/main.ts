import { startApp } from './app/start'
import { usePhone } from './platform/phone'
import { examplePhone } from '../stand-in/phone'

/** Whether this build is for the stand-in. */
declare const __EXAMPLE__: boolean

if (__EXAMPLE__) usePhone(examplePhone)

const style = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')
/** Waits for the style sheet. If it never loads, the page keeps saying that the app hasn't opened. */
function start() {
  if (!style || style.sheet?.cssRules.length) void startApp(document.querySelector('#app')!)
  else style.addEventListener('load', start, { once: true })
}
start()
