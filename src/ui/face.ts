import { t } from '@/language'

/**
 * What a list, a record or figures show: that they are being read, that they could not be read, that they are no longer there, or
 * themselves.
 */
export type Face = 'reading' | 'failed' | 'gone' | 'ready'

/** What is said of something that could not be read. */
export const whyFailed = (): string => t(navigator.onLine ? 'tips.loadFail' : 'own.request.offline')
