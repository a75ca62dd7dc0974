import { everyPageFits } from './everyPage'

everyPageFits('ja', 390)
