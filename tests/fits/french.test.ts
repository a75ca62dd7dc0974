import { everyPageFits } from './everyPage'

everyPageFits('fr_1', 360)
