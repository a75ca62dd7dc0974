import { startApp } from './app/start'

void startApp(document.querySelector('#app')!)
