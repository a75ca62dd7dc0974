import { everyPageFits } from './everyPage'

everyPageFits('ru', 390)
