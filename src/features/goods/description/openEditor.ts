// Opens the text editor. Its library deletes more than the user has selected, and loses spaces and formats. So browsers delete what
// is selected in one line, and letters beside the cursor. `lines.ts` deletes the rest.
import Squire from 'squire-rte'
import { cleanHtml } from './cleanHtml'
import { breakAtEnd, canJoin, clickedLine, deleteRange, isDivider, keepSpaces, piecesBeside, remove } from './lines'

class Editor extends Squire {
  override handleEvent(event: Event): void {
    const isComposing = event.type === 'compositionstart' // phones' keyboards compose each word
    if (this.getSelection().collapsed || !(isComposing || event.type === 'cut' || isTyping(event)))
      return super.handleEvent(event)
    if (event.type === 'cut') this.fireEvent('copy', event)
    if (!this.isForBrowser()) return this.deleteSelection()
    if (isComposing) return // the browser replaces it
    this.prepareDeletion()
    document.execCommand('delete')
  }
  /** Browsers announce each deletion here. Phones' keyboards send no useful key. */
  override _beforeInput(event: InputEvent): void {
    if (!event.inputType.startsWith('delete') || !event.cancelable) return super._beforeInput(event)
    if (this.getSelection().collapsed) {
      if (this.deleteBeside(/Forward/.test(event.inputType))) event.preventDefault()
    } else if (this.isForBrowser()) this.prepareDeletion()
    else {
      event.preventDefault()
      this.deleteSelection()
    }
  }
  /** Whether the selection is in one line outside of tables. Browsers delete a table if all its text is selected. */
  private isForBrowser(): boolean {
    const lines = this.selectedLines()
    return lines.length === 1 && !lines[0]!.closest('table')
  }
  /** The selected lines. If three clicks have selected one, deselects the start of the next one. */
  private selectedLines(): HTMLElement[] {
    const range = this.getSelection()
    const lines = this.lines(range)
    const clicked = clickedLine(range, lines)
    if (clicked) this.setSelection(clicked)
    return clicked ? lines.slice(0, 1) : lines
  }
  /** Also runs when a key is pressed, since Safari may delete nothing if `_beforeInput` changes the text. */
  prepareDeletion(): void {
    this._removeZWS()
    if (!this._isInUndoState) {
      this.saveUndoState()
      this._ignoreChange = true // that of saving
    }
    const range = this.getSelection()
    if (!range.collapsed) keepSpaces(range, this.lines(range))
    this.setSelection(range) // with a word that was tapped twice, Chrome deletes a space
  }
  /**
   * Deletes what is beside the cursor. Returns false if that is a letter, which the browser deletes. Beside pictures and line
   * breaks, Safari and Firefox may also delete words in other lines.
   */
  private deleteBeside(forward: boolean): boolean {
    const cursor = this.getSelection()
    const all = new Range()
    all.selectNodeContents(this.getRoot())
    const lines = this.lines(all)
    const at = lines.findIndex(one => one.contains(cursor.startContainer))
    const [line, next] = [lines[at], lines[forward ? at + 1 : at - 1]]
    if (!line) return false
    const piece = piecesBeside(cursor, [line])[forward ? 'after' : 'before']
    if (piece instanceof Text) return false
    if (piece) cursor.selectNode(piece)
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
  /** Replaces the selection. */
  override insertHTML(html: string, isPaste?: boolean): Squire {
    this.deleteSelection()
    this.keepBreak()
    return super.insertHTML(html, isPaste)
  }
  /** Doubles a line break before the cursor: it will end its paragraph, where browsers hide one. */
  private keepBreak(): void {
    const cursor = this.getSelection()
    const [line] = this.lines(cursor)
    if (!line || piecesBeside(cursor, [line]).before?.nodeName !== 'BR') return
    cursor.insertNode(document.createElement('br'))
    cursor.collapse(false)
    this.setSelection(cursor)
  }
  /** The library drops the picture of a link without letters. */
  override splitBlock(lineBreakOnly: boolean): Squire {
    this.deleteSelection()
    if (!lineBreakOnly && !this.hasFormat('table')) this.keepBreak()
    const letters = [...this.getRoot().querySelectorAll('a img')].map(picture => {
      const letter = new Text('-')
      picture.before(letter)
      return letter
    })
    super.splitBlock(lineBreakOnly)
    const cursor = this.getSelection()
    const [line] = this.lines(cursor)
    const last = line && breakAtEnd(line)
    if (last && cursor.comparePoint(last, 0) < 0) last.after(document.createElement('br')) // browsers hide the last one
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
