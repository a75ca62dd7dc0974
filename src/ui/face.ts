/**
 * What a list, a record or figures show: that they are being read, that they could not be read, that they are no longer there, or
 * themselves.
 */
export type Face = 'reading' | 'failed' | 'gone' | 'ready'
