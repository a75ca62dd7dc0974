// Opens the text editor. Its library deletes more than the user has selected, and loses spaces and formats. So browsers delete what
// is selected in one line, and letters beside the cursor. `lines.ts` deletes the rest.
import Squire from 'squire-rte'
import { cleanHtml } from './cleanHtml'
import {
  breakAtEnd,
  canJoin,
  clickedLine,
  deleteRange,
  isDivider,
  isForBrowser,
  keepSpaces,
  piecesBeside,
  remove,
} from './lines'

class Editor extends Squire {
  override handleEvent(event: Event): void {
    const isComposing = event.type === 'compositionstart' // phones' keyboards compose each word
    if (this.getSelection().collapsed || !(isComposing || event.type === 'cut' || isTyping(event)))
      return super.handleEvent(event)
    if (event.type === 'cut') this.fireEvent('copy', event)
    const lines = this.selectedLines()
    if (!isForBrowser(this.getSelection(), lines)) return this.deleteSelection()
    if (isComposing) return // the browser replaces it
    this.prepareDeletion()
    document.execCommand('delete')
  }
  /** Browsers announce each deletion here, and each text that replaces a selection. Phones' keyboards send no useful key. */
  override _beforeInput(event: InputEvent): void {
    const isText = event.inputType === 'insertText'
    if (!event.cancelable || !(isText || event.inputType.startsWith('delete'))) return super._beforeInput(event)
    const lines = this.selectedLines()
    const range = this.getSelection()
    if (range.collapsed) {
      if (!isText && this.deleteBeside(event)) event.preventDefault()
    } else if (!isForBrowser(range, lines)) {
      if (!isText) event.preventDefault()
      this.deleteSelection()
    } else if (!isText) this.prepareDeletion()
  }
  /** The selected lines. Deselects the start of the next one, which browsers select after three clicks on a line. */
  private selectedLines(): HTMLElement[] {
    const range = this.getSelection()
    const lines = this.lines(range)
    const last = lines.at(-1)
    if (range.collapsed || !last) return lines
    if (!last.contains(range.endContainer)) range.setEnd(last, last.childNodes.length) // it may end in front of a table
    const clicked = clickedLine(range, lines)
    this.setSelection(clicked ?? range)
    return clicked ? lines.slice(0, 1) : lines
  }
  /** Also runs when a key is pressed, since Safari may delete nothing if `_beforeInput` changes the text. */
  prepareDeletion(): void {
    const lines = this.selectedLines()
    this._removeZWS()
    if (!this._isInUndoState) {
      this.saveUndoState()
      this._ignoreChange = true // that of saving
    }
    const range = this.getSelection()
    if (!range.collapsed) keepSpaces(range, lines)
    this.setSelection(range) // with a word that was tapped twice, Chrome deletes a space
  }
  /**
   * Deletes what is beside the cursor. Returns false if the browser should: letters, and words of a line. Beside pictures and line
   * breaks, Safari and Firefox may also delete words in other lines.
   */
  private deleteBeside(event: InputEvent): boolean {
    const forward = /Forward/.test(event.inputType)
    const cursor = this.getSelection()
    const all = new Range()
    all.selectNodeContents(this.getRoot())
    const lines = this.lines(all)
    const at = lines.findIndex(one => one.contains(cursor.startContainer))
    const [line, next] = [lines[at], lines[forward ? at + 1 : at - 1]]
    if (!line) return false
    const piece = piecesBeside(cursor, [line])[forward ? 'after' : 'before']
    if (piece instanceof Text) {
      // Firefox drops the space and the line break beside a text that it empties.
      const [target] = event.getTargetRanges()
      if (!target || target.endContainer !== piece || target.endOffset - target.startOffset < piece.length) return false
      cursor.selectNodeContents(piece)
      keepSpaces(cursor, [line])
      if (isForBrowser(cursor, [line])) return false
    } else if (piece) cursor.selectNode(piece)
    else if (next && canJoin(line, next)) {
      this.saveUndoState()
      if (isDivider(next)) remove(next)
      else if (forward) cursor.setEnd(next, 0)
      else cursor.setStart(next, next.childNodes.length)
    } else return true
    this.setSelection(cursor)
    this.deleteSelection()
    return true
  }
  deleteSelection(): void {
    this.saveUndoState()
    const lines = this.selectedLines()
    const range = this.getSelection()
    if (range.collapsed || !lines.length) return
    keepSpaces(range, lines)
    this.setSelection(deleteRange(range, lines))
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
    const { line, above } = this.beside()
    if (above?.parentNode === line) above?.before(document.createElement('br')) // the library drops one
    return super.insertHTML(html, isPaste)
  }
  /** The library drops the picture of a link without letters. */
  override splitBlock(lineBreakOnly: boolean): Squire {
    this.deleteSelection()
    const { cursor, line, above } = this.beside()
    if (line) keepSpaces(cursor, [line])
    const letters = [...this.getRoot().querySelectorAll('a img')].map(picture => {
      const letter = new Text('-')
      picture.before(letter)
      return letter
    })
    if (above && !lineBreakOnly && !this.hasFormat('table')) {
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

export function openEditor(root: HTMLElement): Squire {
  const editor = new Editor(root, {
    blockTag: 'P',
    addLinks: false,
    sanitizeToDOMFragment: cleanHtml,
    didError(error) {
      throw error
    },
  })
  root.addEventListener('compositionstart', editor)
  editor.setKeyHandler('Delete', () => editor.prepareDeletion())
  const usual = editor._keyHandlers.Backspace!
  editor.setKeyHandler('Backspace', (_, event, range) => {
    // At the start of the text, the library ends a list or quote, but may split a table. Safari has no event for that.
    if (range.collapsed && !piecesBeside(range, [root]).before && !editor.hasFormat('table'))
      usual(editor, event, range)
    else editor.prepareDeletion()
  })
  return editor
}
