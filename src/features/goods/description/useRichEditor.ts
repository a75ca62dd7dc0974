import { onBeforeUnmount, onMounted, ref, shallowRef, type ShallowRef } from 'vue'
import type Squire from 'squire-rte'
import { cleanText, withPlaceholders } from './cleanHtml'
import { formatsOf, plainColour, seeCursor, toggleCheckbox, type Formats } from './editing'
import { openEditor } from './openEditor'
import type { Surroundings, Tool } from './tools'

/** The editor's HTML as it is stored, without additions for display such as placeholders. */
const textOf = (editor: Squire): string => cleanText(editor.getHTML())

/** Turns an element of the page into a text editor with this HTML. */
export function useRichEditor(root: Readonly<ShallowRef<HTMLElement | null>>, html: string) {
  const formats = shallowRef<Formats>({})
  const isEmpty = ref(false)
  const colour = ref('#000')
  const picture = shallowRef<HTMLImageElement>()
  let editor!: ReturnType<typeof openEditor>
  let before = ''

  function look() {
    formats.value = formatsOf(editor)
    if (!picture.value?.isConnected) picture.value = undefined
    isEmpty.value = !root.value!.innerText.trim() && !root.value!.querySelector('img, hr, li')
  }
  function tapped(event: MouseEvent) {
    picture.value = event.target instanceof HTMLImageElement ? event.target : undefined
    toggleCheckbox(event)
  }
  onMounted(() => {
    editor = openEditor(root.value!)
    editor.setHTML(withPlaceholders(html))
    before = textOf(editor)
    for (const event of ['pathChange', 'select', 'cursor', 'input']) editor.addEventListener(event, look)
    editor.addEventListener('input', () => seeCursor(editor))
    root.value!.addEventListener('click', tapped)
    look()
  })
  onBeforeUnmount(() => editor.destroy())

  return {
    formats,
    /** Whether there is no text, picture, divider or list. */
    isEmpty,
    colour,
    setColour(chosen: string) {
      colour.value = chosen
      formats.value = { color: plainColour(chosen) }
    },
    /** The tapped picture. */
    picture,
    use(tool: Tool, page: Surroundings) {
      picture.value = undefined
      editor.trimSelection()
      tool.run(editor, Boolean(tool.isOn?.(formats.value, page)), page)
      look()
    },
    changePicture(change: (picture: HTMLImageElement) => void) {
      if (!picture.value) return
      editor.saveUndoState()
      change(picture.value)
      look()
    },
    read: () => textOf(editor),
    isChanged: () => textOf(editor) !== before,
  }
}
