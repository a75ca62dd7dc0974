import { nextTick } from 'vue'

/**
 * For a button that moves its row, which loses the focus with that: gives it back. At either end of the list the button hides,
 * and the one beside it takes over.
 */
export async function keepFocus({ currentTarget }: Event): Promise<void> {
  const button = currentTarget as HTMLElement
  await nextTick()
  const beside = button.parentElement!.querySelectorAll('button')
  const open = [button, ...beside].find(one => getComputedStyle(one).visibility === 'visible')
  open?.focus()
}
