import { everyPageFits } from './everyPage'

everyPageFits('th', 360)
