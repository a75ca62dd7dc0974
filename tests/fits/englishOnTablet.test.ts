import { everyPageFits } from './everyPage'

everyPageFits('en', 820)
