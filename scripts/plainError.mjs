/** An error that is said in one sentence: where it was thrown helps nobody. */
export const plainError = message => Object.assign(new Error(message), { stack: message })

/** What the system refuses, such as a file or a port, says so in its message. */
const isPlain = ({ stack, message, syscall }) => stack === message || Boolean(syscall)

/** For a program's start: a plain error ends it with its sentence alone, any other one with all that is known. */
export const sayPlainErrors = () =>
  process.once('uncaughtException', error => {
    console.error(isPlain(error) ? `\n${error.message}\n` : error)
    process.exit(1)
  })
