// Opens the text editor. Its library deletes more than the user has selected, and loses spaces and formats. So browsers delete
// letters beside the cursor, and `lines.ts` deletes the rest.
import Squire from 'squire-rte'
import { cleanHtml } from './cleanHtml'
import {
  allPieces,
  breakAtEnd,
  canJoin,
  deleteRange,
  endWithLine,
  insertText,
  isDivider,
  isEmpty,
  isForBrowser,
  piecesBeside,
  remove,
  replaceSpaces,
} from './lines'

const hardSpace = '\xa0'

class Editor extends Squire {
  /** A format whose text was deleted. Text that follows at its place gets it. */
  private emptied: { format: Element; place: Range } | undefined

  /** A letter over a selection isn't passed on: the library would delete too much, and `_beforeInput` replaces it. */
  override handleEvent(event: Event): void {
    if (event instanceof CompositionEvent) this.compose(event)
    else if (!(event.type === 'cut' || isTyping(event)) || this.getSelection().collapsed) super.handleEvent(event)
    else if (event.type === 'cut') {
      this.fireEvent('copy', event)
      this.deleteWithBreak()
    }
  }
  /** Browsers announce each deletion here, and each text. Phones' keyboards send no useful key. */
  override _beforeInput(event: InputEvent): void {
    const { inputType, data, cancelable } = event
    const text = inputType === 'insertText' && data
    const isDeletion = inputType.startsWith('delete')
    if (!cancelable) super._beforeInput(event)
    else if (text) {
      if (this.type(text)) event.preventDefault()
    } else if (!this.getSelection().collapsed && (isDeletion || text === '')) {
      event.preventDefault()
      this.deleteWithBreak()
    } else if (!isDeletion) super._beforeInput(event)
    else if (this.selectBeside(event)) {
      event.preventDefault()
      this.deleteSelection()
    } else this.prepareDeletion()
  }
  /** Types over the selection, where a formatted text was deleted, or several lines. Returns false if the browser should type. */
  private type(text: string): boolean {
    const lines = text.split(/\r?\n/)
    if (!this.isAtEmptied()) {
      if (this.getSelection().collapsed && lines.length === 1) return false
      this.emptied = undefined
      this.deleteSelection()
    }
    for (const [index, line] of lines.entries()) {
      if (index) this.splitBlock(false)
      if (line) this.insertFormatted(this.getSelection(), line)
    }
    return true
  }
  /** Phones' keyboards compose each word. Until it ends, its text must not change. */
  private compose({ type, data }: CompositionEvent): void {
    const { range, lines } = this.trimSelection()
    if (type === 'compositionstart') {
      if (!range.collapsed && !isForBrowser(range, lines)) this.deleteSelection()
      if (!this.isAtEmptied()) this.emptied = undefined
    } else if (this.emptied && data) {
      const { startContainer, startOffset } = range
      const start = startOffset - data.length
      const word = startContainer.textContent!.slice(Math.max(start, 0), startOffset)
      if (word.replaceAll(hardSpace, ' ') !== data) return
      range.setStart(startContainer, start)
      range.deleteContents()
      this.insertFormatted(range, data)
    }
  }
  private isAtEmptied(): boolean {
    const cursor = this.getSelection()
    return cursor.collapsed && this.emptied?.place.compareBoundaryPoints(Range.START_TO_START, cursor) === 0
  }
  /** Inserts text in the format of the text that was deleted here. */
  private insertFormatted(cursor: Range, text: string): void {
    const lines = this.lines(cursor)
    replaceSpaces(cursor, lines, ' ')
    insertText(cursor, text.replace(/^ | $/g, hardSpace), this.emptied?.format)
    lines[0]!.normalize()
    if (!piecesBeside(cursor, lines).after) breakAtEnd(lines[0]!)?.remove()
    this.setSelection(cursor)
    this.emptied = undefined
  }
  /** Leaves out the start of the next line, which three clicks on a line also select. */
  trimSelection(): { range: Range; lines: HTMLElement[]; isLine?: boolean } {
    const range = this.getSelection()
    const lines = this.lines(range)
    const last = lines.at(-1)
    if (range.collapsed || !last) return { range, lines }
    if (!last.contains(range.endContainer)) range.setEnd(last, last.childNodes.length) // it may end in front of a table
    const isLine = endWithLine(range, lines)
    this.setSelection(range)
    return { range, lines: this.lines(range), isLine }
  }
  /** Tools begin an empty format at the cursor, where Firefox would delete too much. The library removes one with this space. */
  private leaveEmptyFormat(): void {
    const { startContainer } = this.getSelection()
    const format = startContainer instanceof Text ? startContainer.parentNode! : startContainer
    if (!allPieces(format).length) {
      format.textContent = '\u200b'
      this._mayHaveZWS = true
    }
    this._removeZWS()
  }
  /** Also runs when a key is pressed, since Safari may delete nothing if `_beforeInput` changes the text. */
  prepareDeletion(): void {
    this.leaveEmptyFormat()
    if (this._isInUndoState) return
    this.saveUndoState()
    this._ignoreChange = true // that of saving
  }
  /**
   * Selects what a key should delete beside the cursor. Returns false if the browser should delete it: a part of a text.
   * Elsewhere, Safari and Firefox may also delete pictures, and words in other lines.
   */
  private selectBeside(event: InputEvent): boolean {
    const forward = /Forward/.test(event.inputType)
    this.leaveEmptyFormat()
    const all = new Range()
    all.selectNodeContents(this.getRoot())
    const lines = this.lines(all)
    const at = lines.findIndex(one => one.contains(this.getSelection().startContainer))
    const [line, next] = [lines[at], lines[forward ? at + 1 : at - 1]]
    if (!line) return false
    const pieceBeside = () => piecesBeside(this.getSelection(), [line])[forward ? 'after' : 'before']
    const text = pieceBeside()
    if (text instanceof Text) {
      // Browsers drop the space beside a text or first letter that they delete, and Firefox also the line break before it.
      const [target] = event.getTargetRanges()
      if (!target) return false
      const { startContainer, startOffset, endContainer, endOffset } = target
      const isPart = forward
        ? endContainer === text && endOffset < text.length
        : startContainer === text && (startOffset || (endContainer === text && /^\S/.test(text.data.slice(endOffset))))
      if (isPart) return false
    }
    this.saveUndoState() // may join texts
    const piece = pieceBeside()
    const range = this.getSelection()
    if (piece instanceof Text) {
      const unit = /Word/.test(event.inputType) ? 'word' : /Line/.test(event.inputType) ? 'lineboundary' : 'character'
      const selection = getSelection()!
      if (range.startContainer !== piece) selection.collapse(piece, forward ? 0 : piece.length)
      selection.modify('extend', forward ? 'forward' : 'backward', unit)
      if (selection.focusNode === piece) return true
    }
    if (piece) {
      if (forward) range.setEndAfter(piece)
      else range.setStartBefore(piece)
    } else if (next && canJoin(line, next)) {
      if (isDivider(next)) remove(next)
      else if (forward) range.setEnd(next, 0)
      else range.setStart(next, next.childNodes.length)
    }
    this.setSelection(range)
    return true
  }
  /** Returns whether a whole line was selected, and the start of the next one. */
  deleteSelection(): boolean {
    this._removeZWS()
    this.saveUndoState()
    const { range, lines, isLine = false } = this.trimSelection()
    if (range.collapsed || !lines.length) return false
    replaceSpaces(range, lines, hardSpace)
    const { cursor, format } = deleteRange(range, lines)
    this.setSelection(cursor)
    this.emptied = format && { format, place: this.getSelection() }
    return isLine
  }
  /** Deletes the selection. A whole line goes with its break. */
  private deleteWithBreak(): void {
    const all = this.getSelection()
    const isLine = this.deleteSelection()
    if (isEmpty(this.getRoot())) this.emptied = undefined // begins anew
    const [line, next] = this.lines(all)
    if (!isLine || (next && !(isEmpty(line!) && canJoin(line!, next)))) return
    this.setSelection(all)
    this.deleteSelection()
  }
  private lines(range: Range): HTMLElement[] {
    const lines: HTMLElement[] = []
    this.forEachBlock(line => void lines.push(line), false, range)
    return lines
  }
  /** The line of the cursor, and a line break before it. */
  private beside(): { cursor: Range; line?: HTMLElement | undefined; above?: ChildNode | undefined } {
    const cursor = this.getSelection()
    const [line] = this.lines(cursor)
    const before = line && piecesBeside(cursor, [line]).before
    return { cursor, line, above: before?.nodeName === 'BR' ? before : undefined }
  }
  /** Replaces the selection. */
  override insertHTML(html: string, isPaste?: boolean): Squire {
    this.deleteSelection()
    const { cursor, line, above } = this.beside()
    if (above && above.parentNode === line) {
      cursor.setStartAfter(above)
      cursor.deleteContents() // hidden spaces
      above.before(document.createElement('br')) // the library drops one
    }
    return super.insertHTML(html, isPaste)
  }
  /** The library drops the picture of a link without letters. */
  override splitBlock(lineBreakOnly: boolean): Squire {
    this.deleteSelection()
    const { cursor, line, above } = this.beside()
    if (!line) return super.splitBlock(lineBreakOnly)
    replaceSpaces(cursor, [line], hardSpace)
    const endsList = line.closest('li, blockquote') && !piecesBeside(cursor, [line]).after
    const letters = [...this.getRoot().querySelectorAll('a img')].map(picture => {
      const letter = new Text('-')
      picture.before(letter)
      return letter
    })
    if (above && !lineBreakOnly && !endsList && !this.hasFormat('table')) {
      above.remove() // browsers would hide it at the end of a paragraph, so it becomes one
      super.splitBlock(false)
    }
    super.splitBlock(lineBreakOnly)
    const now = this.beside()
    const last = now.line && breakAtEnd(now.line)
    if (last && now.cursor.comparePoint(last, 0) < 0) {
      last.after(document.createElement('br')) // browsers hide the last one
      this.setSelection(now.cursor) // Safari has moved it
    }
    for (const letter of letters) letter.remove()
    return this
  }
  /** The library deletes a selected picture with this, and the text of its paragraph as well. */
  override replaceWithBlankLine(range?: Range): Squire {
    if (!range || range.collapsed) return super.replaceWithBlankLine(range)
    this.setSelection(range)
    this.deleteSelection()
    return this.focus()
  }
  /** After this, the format of a deleted text no longer counts, but what the user has chosen. */
  override changeFormat(...change: Parameters<Squire['changeFormat']>): Squire {
    this.emptied = undefined
    return super.changeFormat(...change)
  }
  override removeAllFormatting(range?: Range): Squire {
    this.emptied = undefined
    return super.removeAllFormatting(range)
  }
  /** Undoing restores the text with this. If a picture was selected before, the text has its handles. */
  override _setRawHTML(html: string): Squire {
    super._setRawHTML(html)
    this.getRoot().querySelector('.squire-image-resize-container')?.remove()
    return this
  }
}

const isTyping = (event: Event) =>
  event instanceof KeyboardEvent &&
  event.type === 'keydown' &&
  event.key.length === 1 &&
  !(event.isComposing || event.ctrlKey || event.metaKey || event.altKey)

export function openEditor(root: HTMLElement): Editor {
  const editor = new Editor(root, {
    blockTag: 'P',
    addLinks: false,
    sanitizeToDOMFragment: cleanHtml,
    didError(error) {
      throw error
    },
  })
  for (const type of ['compositionstart', 'compositionend']) root.addEventListener(type, editor)
  const usual = editor._keyHandlers.Backspace!
  editor.setKeyHandler('Delete', () => editor.prepareDeletion())
  editor.setKeyHandler('Backspace', (_, event, range) => {
    // At the start of the text, the library ends a list or quote, but may split a table. Safari has no event for that.
    if (range.collapsed && !piecesBeside(range, [root]).before && !editor.hasFormat('table'))
      usual(editor, event, range)
    else editor.prepareDeletion()
  })
  return editor
}
