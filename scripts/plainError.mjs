/** An error that is said in one sentence: where it was thrown helps nobody. */
export const plainError = message => Object.assign(new Error(message), { stack: message })
