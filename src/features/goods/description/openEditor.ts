// Opens the text editor. Its library deletes more than the user has selected, so this file decides what goes.
import Squire from 'squire-rte'
import { beside, cleanHtml, endsLine } from './cleanHtml'

class Editor extends Squire {
  /** Replaces the selection. */
  override insertHTML(html: string, isPaste?: boolean): Squire {
    const range = this.getSelection()
    this.saveUndoState(range)
    this.deleteInOtherCells(range)
    this.setSelection(range)
    return super.insertHTML(html, isPaste)
  }
  /** Reduces a range to its first line if it ends in another table cell. The library would join the cells. */
  private deleteInOtherCells(range: Range): void {
    const { startContainer, endContainer, endOffset } = range
    const [first, ...others] = this.lines(range)
    if (!first || cellOf(startContainer) === cellOf(endContainer)) return
    range.setEnd(first, first.childNodes.length)
    for (const line of others) {
      const selected = new Range()
      selected.selectNodeContents(line)
      if (line.contains(endContainer)) selected.setEnd(endContainer, endOffset)
      selected.deleteContents()
      if (!isEmpty(line)) continue
      const table = line.closest('table')
      if (table && isEmpty(table) && !table.contains(first)) table.remove()
      else if (isSpare(line)) line.remove()
      else line.replaceChildren(document.createElement('br'))
    }
  }
  deleteSelection(): void {
    const range = this.getSelection()
    if (range.collapsed) return
    this.saveUndoState(range)
    const selected = range.startContainer.childNodes[range.startOffset]
    const before = selected && beside(selected, 'previousSibling')
    this.setSelection(range)
    this.insertHTML('')
    if (!(before instanceof HTMLBRElement) || !endsLine(before)) return
    // Browsers hide a line break at the end of a paragraph. A second one keeps the cursor below it.
    before.after(document.createElement('br'))
    range.setStartAfter(before)
    range.collapse(true)
    this.setSelection(range)
  }
  /** Typing and cutting delete the selection, too. */
  override handleEvent(event: Event): void {
    if (event.type === 'cut' && !this.getSelection().collapsed) this.fireEvent('copy', event)
    if (event.type === 'cut' || isTyping(event)) this.deleteSelection()
    super.handleEvent(event)
  }
  /** Browsers announce each deletion here. Phones' keyboards send no useful key. */
  override _beforeInput(event: InputEvent): void {
    if (!event.inputType.startsWith('delete') || !event.cancelable) return super._beforeInput(event)
    this.saveUndoState()
    if (this.getSelection().collapsed) {
      if (event.getTargetRanges().some(isPartOfText)) return // the browser deletes the letter
      this.selectBeside(event.inputType)
    }
    event.preventDefault()
    this.deleteSelection()
  }
  /** Runs when a key is pressed, since Safari may delete nothing if this first changes the text in `_beforeInput`. */
  prepareDeletion(): void {
    this._removeZWS()
    this.saveUndoState()
    this._ignoreChange = true // so that `_beforeInput` doesn't save it again
  }
  /** Selects what a key would delete at the cursor. If it would join a line with an empty one, removes the empty one. */
  private selectBeside(inputType: string): void {
    const all = new Range()
    all.selectNodeContents(this.getRoot())
    const lines = this.lines(all)
    const cursor = this.getSelection()
    const at = lines.findIndex(line => line.contains(cursor.startContainer))
    const forward = inputType.endsWith('Forward')
    const [line, next] = [lines[at], lines[forward ? at + 1 : at - 1]]
    const selection = getSelection()!
    if (line && isDivider(line)) return selection.selectAllChildren(line)
    const unit = /Word/.test(inputType) ? 'word' : /Line/.test(inputType) ? 'lineboundary' : 'character'
    const direction = forward ? 'forward' : 'backward'
    selection.modify('extend', direction, unit)
    if (!line || line.contains(selection.focusNode)) return

    const isApart = !next || cellOf(line) !== cellOf(next)
    const gone = next && (isApart ? [line] : [next, line]).find(one => isEmpty(one) && isSpare(one))
    if (gone === line) {
      cursor.selectNodeContents(next!)
      cursor.collapse(forward)
    }
    gone?.remove()
    this.setSelection(cursor)
    if (!gone && !isApart) selection.modify('extend', direction, 'character') // Firefox has also selected a word of the next line
  }
  /** The paragraphs, list items and table cells of a range. */
  private lines(range: Range): HTMLElement[] {
    const lines: HTMLElement[] = []
    this.forEachBlock(line => void lines.push(line), false, range)
    return lines
  }
  /** The library drops the picture of a link without letters. */
  override splitBlock(lineBreakOnly: boolean): Squire {
    this.saveUndoState()
    if (!this.getSelection().collapsed) this.insertHTML('')
    const cursor = this.getSelection()
    const letters = [...this.getRoot().querySelectorAll('a img')].map(picture => {
      const letter = new Text('-')
      picture.before(letter)
      return letter
    })
    super.splitBlock(lineBreakOnly, cursor)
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
  !(event.isComposing || event.ctrlKey || event.metaKey)
/** Whether a range is within a text, and leaves letters of it. */
const isPartOfText = ({ startContainer: text, startOffset, endContainer, endOffset }: StaticRange) =>
  text instanceof Text && text === endContainer && startOffset < endOffset && endOffset - startOffset < text.length
const cellOf = (node: Node) => (node instanceof Element ? node : node.parentElement!).closest('td, th, table')
/** Whether the text can do without a line: it is no table cell, and not all that a cell or list has. */
const isSpare = (line: HTMLElement) => !line.matches('td, th') && line.parentElement!.children.length > 1
const isEmpty = (text: ParentNode & Node) => !text.textContent && !text.querySelector('img')
const isDivider = (line: HTMLElement) => isEmpty(line) && line.querySelector('hr')

export function openEditor(root: HTMLElement): Squire {
  const editor = new Editor(root, {
    blockTag: 'P',
    addLinks: false,
    sanitizeToDOMFragment: cleanHtml,
    didError(error) {
      throw error
    },
  })
  editor.setKeyHandler('Delete', () => editor.prepareDeletion())
  const usual = editor._keyHandlers.Backspace!
  editor.setKeyHandler('Backspace', (_, event, range) => {
    // At the start of the text, Backspace ends a list or quote. Safari has no event for that.
    const before = range.cloneRange()
    before.setStart(root, 0)
    if (before.toString() || before.cloneContents().querySelector('img, hr, br, td')) editor.prepareDeletion()
    else usual(editor, event, range)
  })
  return editor
}
