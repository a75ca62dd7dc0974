/** The state of a list, a record or figures. `gone`: the server no longer has it. */
export type Face = 'reading' | 'failed' | 'gone' | 'ready'
