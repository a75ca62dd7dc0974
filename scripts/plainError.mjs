/** An error for the user, printed as one sentence without a stack. */
export const plainError = message => Object.assign(new Error(message), { stack: message })

/** Whether the stack isn't needed: in a `plainError`, and in a system error such as a port in use. */
const isPlain = ({ stack, message, syscall }) => stack === message || Boolean(syscall)

/** Call this first. Plain errors then print only their message. */
export const sayPlainErrors = () =>
  process.once('uncaughtException', error => {
    console.error(isPlain(error) ? `\n${error.message}\n` : error)
    process.exit(1)
  })
