/** An error that is said in one sentence: where it was thrown helps nobody. */
export const plainError = message => Object.assign(new Error(message), { stack: message })

/** For a program's start: a plain error ends it with its sentence alone, any other one with all that is known. */
export const sayPlainErrors = () =>
  process.once('uncaughtException', error => {
    console.error(error.stack === error.message ? `\n${error.message}\n` : error)
    process.exit(1)
  })
