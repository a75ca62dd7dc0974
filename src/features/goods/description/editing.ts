// What the editor does with the selected text beyond the plain formats that it knows by itself.
import Squire from 'squire-rte'
import { cleanHtml } from './cleanHtml'

export const openEditor = (root: HTMLElement): Squire =>
  new Squire(root, {
    blockTag: 'P',
    addLinks: false,
    sanitizeToDOMFragment: cleanHtml,
    didError(error) {
      throw error
    },
  })

/** Scrolls to the cursor: a browser does so for what is typed, but not for a new paragraph. */
export function seeCursor(editor: Squire): void {
  const selection = editor.getSelection()
  if (!selection.collapsed) return
  const { startContainer: place } = selection
  const line = place instanceof Element ? place : place.parentElement! // an empty one has no letters to be measured
  const cursor = selection.getClientRects()[0] ?? line.getBoundingClientRect()
  const frame = editor.getRoot().parentElement!
  const { top, bottom } = frame.getBoundingClientRect()
  frame.scrollTop += Math.max(0, cursor.bottom - bottom) + Math.min(0, cursor.top - top)
}

/** Styles of text; each stands on a span of its own, which its class names. */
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

/** How the text at the start of the selection looks. */
export interface Formats extends Partial<Record<TextStyle | BlockStyle, string>> {
  /** The names of the elements around it. */
  tags?: readonly string[]
  list?: List
}

/** The elements around the start of the selection, from the inside out. */
function around(editor: Squire): HTMLElement[] {
  const { startContainer, startOffset, collapsed } = editor.getSelection()
  const isBehind = !collapsed && startContainer instanceof Text && startOffset === startContainer.length
  const start = (isBehind ? startContainer.nextSibling : startContainer.childNodes[startOffset]) ?? startContainer
  const elements: HTMLElement[] = []
  for (let node: Node | null = start; node && node !== editor.getRoot(); node = node.parentNode)
    if (node instanceof HTMLElement) elements.push(node)
  return elements
}

/** The boxes of a list to tick are its bullets, so they show wherever the text does. */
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

/** A colour as styles give it back. */
export const plainColour = (colour: string): string => {
  const { style } = new Option()
  style.color = colour
  return style.color
}

/** Puts the selected text into an element, or takes it out. */
export function toggleTag(editor: Squire, tag: string, instead?: string): void {
  if (editor.hasFormat(tag)) editor.changeFormat(null, { tag })
  else editor.changeFormat({ tag }, instead ? { tag: instead } : null)
}

/** Gives the selected text a style; an empty value takes it away, also where another editor has put it. */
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

/** Makes the selected paragraphs headings of a level, or plain ones of level 0. */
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
  // The selection ended when its text was taken away, if only for a moment.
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

/** Ticks the point of a list whose box was tapped, or takes the tick away. */
export function tickPoint({ target, offsetX }: MouseEvent): void {
  if (!(target instanceof HTMLLIElement) || !target.parentElement || !hasBoxes(target.parentElement)) return
  const isBox = getComputedStyle(target).direction === 'rtl' ? offsetX > target.offsetWidth : offsetX < 0
  if (isBox) target.style.listStyleType = target.style.listStyleType ? '' : boxes.ticked
}

/** Moves points of a list a level, other paragraphs a step, in (1) or out (-1). */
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

/** Removes everything; undo brings it back. */
export function clearAll(editor: Squire): void {
  editor.saveUndoState()
  editor.getRoot().replaceChildren(editor.createDefaultBlock())
  editor.moveCursorToStart().focus()
}
