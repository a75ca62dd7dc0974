export function plainError(message: string): Error
