/** Selects what a field holds once it is touched, so that what is typed takes its place. */
export function selectFigure({ target }: FocusEvent): void {
  const field = target as HTMLInputElement
  const before = field.value
  field.select()
  // Some phones put the caret where the finger was only after that.
  setTimeout(() => {
    if (document.activeElement === field && field.value === before) field.select()
  })
}
