// Formats and other tools that the editor's library lacks.
import type Squire from 'squire-rte'

/** Scrolls to the cursor. Browsers do so for typed letters, but not for a new paragraph. */
export function seeCursor(editor: Squire): void {
  const selection = editor.getSelection()
  if (!selection.collapsed) return
  const { startContainer: place } = selection
  const line = place instanceof Element ? place : place.parentElement! // an empty line has no letters to measure
  const cursor = selection.getClientRects()[0] ?? line.getBoundingClientRect()
  const frame = editor.getRoot().parentElement!
  const { top, bottom } = frame.getBoundingClientRect()
  frame.scrollTop += Math.max(0, cursor.bottom - bottom) + Math.min(0, cursor.top - top)
}

/** The class of the span that sets each text style. */
const spanOf = {
  letterSpacing: 'spacing',
  fontFamily: 'font',
  fontSize: 'size',
  color: 'color',
  backgroundColor: 'highlight',
}
export type TextStyle = keyof typeof spanOf
export type BlockStyle = 'lineHeight' | 'marginTop' | 'textAlign' | 'direction'
export type List = 'ordered' | 'bullet' | 'check'

/** The formats at the start of the selection. */
export interface Formats extends Partial<Record<TextStyle | BlockStyle, string>> {
  /** The names of the surrounding elements. */
  tags?: readonly string[]
  list?: List
}

/** The elements around the start of the selection, innermost first. */
function around(editor: Squire): HTMLElement[] {
  const { startContainer, startOffset, collapsed } = editor.getSelection()
  // If the selection starts at the end of a text node, the first selected letter is in the next node.
  const isBehind = !collapsed && startContainer instanceof Text && startOffset === startContainer.length
  const start = (isBehind ? startContainer.nextSibling : startContainer.childNodes[startOffset]) ?? startContainer
  const elements: HTMLElement[] = []
  for (let node: Node | null = start; node && node !== editor.getRoot(); node = node.parentNode)
    if (node instanceof HTMLElement) elements.push(node)
  return elements
}

/** Checkboxes are list bullets. Their styles are inline, since the app's don't apply to descriptions. */
const boxes = { open: '"☐ "', ticked: '"☑ "' }
const hasBoxes = (list: HTMLElement) => list.style.listStyleType === boxes.open

export function formatsOf(editor: Squire): Formats {
  const elements = around(editor)
  const list = elements.find(element => element.matches('ol, ul'))
  const styles = [...(Object.keys(spanOf) as TextStyle[]), 'lineHeight', 'marginTop', 'textAlign'] as const
  return {
    ...Object.fromEntries(styles.map(name => [name, elements.map(({ style }) => style[name]).find(Boolean)])),
    tags: elements.map(element => element.tagName),
    direction: elements.map(element => element.dir).find(Boolean),
    list: list && (list.matches('ol') ? 'ordered' : hasBoxes(list) ? 'check' : 'bullet'),
  }
}

/** A colour in the form that styles return: "#f00" becomes "rgb(255, 0, 0)". */
export const plainColour = (colour: string): string => {
  const { style } = new Option()
  style.color = colour
  return style.color
}

/** Wraps the selected text in an element, or unwraps it. Wrapping also removes the tag `instead`. */
export function toggleTag(editor: Squire, tag: string, instead?: string): void {
  if (editor.hasFormat(tag)) editor.changeFormat(null, { tag })
  else editor.changeFormat({ tag }, instead ? { tag: instead } : null)
}

/** Styles the selected text. An empty value removes the style, even if another editor has set it. */
export function setTextStyle(editor: Squire, name: TextStyle, value: string): void {
  const own = { tag: 'SPAN', attributes: { class: spanOf[name] } }
  const css = name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`)
  const styled = { tag: 'SPAN', attributes: { class: spanOf[name], style: `${css}: ${value}` } }
  editor.changeFormat(value ? styled : null, own)
  if (!value) for (const { style } of around(editor)) style[name] = ''
}

export const setBlockStyle = (editor: Squire, name: BlockStyle, value: string): void =>
  void editor
    .forEachBlock(block => {
      if (name === 'direction') block.dir = value
      else block.style[name] = value
    }, true)
    .focus()

/** Turns the selected paragraphs into headings of a level. Level 0 makes them plain paragraphs. */
export function setHeading(editor: Squire, level: number): void {
  const blocks: HTMLElement[] = []
  editor.forEachBlock(block => void blocks.push(block), true)
  const { startContainer, startOffset, endContainer, endOffset } = editor.getSelection()
  const moved = new Map<Node, Node>()
  for (const block of blocks) {
    const heading = document.createElement(level ? `h${level}` : 'p')
    heading.append(...block.childNodes)
    if (block.matches('li, td, th')) block.append(heading)
    else {
      for (const { name, value } of block.attributes) heading.setAttribute(name, value)
      block.replaceWith(heading)
    }
    moved.set(block, heading)
  }
  // Moving the text has cleared the selection.
  const range = document.createRange()
  range.setStart(moved.get(startContainer) ?? startContainer, startOffset)
  range.setEnd(moved.get(endContainer) ?? endContainer, endOffset)
  editor.focus().setSelection(range)
}

export function setList(editor: Squire, kind: List | undefined): void {
  if (!kind) return void editor.removeList()
  if (kind === 'ordered') editor.makeOrderedList()
  else editor.makeUnorderedList()
  const list = around(editor).find(element => element.matches('ol, ul'))
  if (list) list.style.listStyleType = kind === 'check' ? boxes.open : ''
}

/** Checks or unchecks a list item if its box was tapped. */
export function toggleCheckbox({ target, offsetX }: MouseEvent): void {
  if (!(target instanceof HTMLLIElement) || !target.parentElement || !hasBoxes(target.parentElement)) return
  const isBox = getComputedStyle(target).direction === 'rtl' ? offsetX > target.offsetWidth : offsetX < 0
  if (isBox) target.style.listStyleType = target.style.listStyleType ? '' : boxes.ticked
}

/** Moves list items by a level, other paragraphs by a step: in (1) or out (-1). */
export function indent(editor: Squire, step: 1 | -1): void {
  if (formatsOf(editor).list) return void (step > 0 ? editor.increaseListLevel() : editor.decreaseListLevel())
  editor
    .forEachBlock(({ style }) => {
      const steps = Math.max(0, (parseFloat(style.marginInlineStart) || 0) / 2 + step)
      style.marginInlineStart = steps ? `${steps * 2}em` : ''
    }, true)
    .focus()
}

export function insertDivider(editor: Squire): void {
  const line = document.createElement('div')
  line.append(document.createElement('hr'), document.createElement('br'))
  editor.saveUndoState().insertElement(line)
}

export function clearAll(editor: Squire): void {
  editor.saveUndoState()
  editor.getRoot().replaceChildren(editor.createDefaultBlock())
  editor.moveCursorToStart().focus()
}
