import { everyPageFits } from './everyPage'

everyPageFits('es', 360)
