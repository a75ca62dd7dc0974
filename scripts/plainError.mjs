/** An error for the user, printed as one sentence without a stack. */
export const plainError = message => Object.assign(new Error(message), { stack: message })

/** Whether the message says enough: that of a `plainError`, or of a system error, such as for a port in use. */
const isPlain = ({ stack, message, syscall }) => stack === message || Boolean(syscall)

/** Call this first. A plain error ends the program with its message only, others with all details. */
export const sayPlainErrors = () =>
  process.once('uncaughtException', error => {
    console.error(isPlain(error) ? `\n${error.message}\n` : error)
    process.exit(1)
  })
