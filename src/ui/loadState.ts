/** The state of a list, a record or figures. `gone`: the server no longer has it. */
export type LoadState = 'loading' | 'failed' | 'gone' | 'ready'
