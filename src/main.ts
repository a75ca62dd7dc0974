import { startApp } from './app/start'
import { usePhone } from './platform/phone'
import { examplePhone } from '../stand-in/phone'

/** Whether this build is for the stand-in. */
declare const __EXAMPLE__: boolean

if (__EXAMPLE__) usePhone(examplePhone)
void startApp(document.querySelector('#app')!)
