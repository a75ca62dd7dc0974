import { everyPageFits } from './everyPage'

everyPageFits('en', 390, 1.3)
