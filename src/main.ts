import { startApp } from './app/start'
import { usePhone } from './platform/phone'
import { examplePhone } from '../stand-in/phone'

/** Whether the stand-in plays the server in this build. */
declare const __EXAMPLE__: boolean

if (__EXAMPLE__) usePhone(examplePhone)

const style = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')
/** Starts the app once its style sheet has loaded. If it never loads, `index.html` tells the user. */
function start() {
  if (!style || style.sheet?.cssRules.length) void startApp(document.querySelector('#app')!)
  else style.addEventListener('load', start, { once: true })
}
start()
