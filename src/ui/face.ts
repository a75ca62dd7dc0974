/** The state of a list, a record or figures. `reading`: loading. `gone`: the server no longer has it. */
export type Face = 'reading' | 'failed' | 'gone' | 'ready'
