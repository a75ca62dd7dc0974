// Deletes text, and joins lines. A line is a paragraph, list item or table cell. Its pieces are text nodes, pictures, dividers and
// line breaks.

const isBreak = (node: Node) => node.nodeName === 'BR'
const newBreak = () => document.createElement('br')
const cellOf = (line: Element) => line.closest('td, th, table')

export function allPieces(node: Node): ChildNode[] {
  const isPiece = node instanceof Text ? node.length : /^(IMG|HR|BR)$/.test(node.nodeName)
  return isPiece ? [node as ChildNode] : [...node.childNodes].flatMap(allPieces)
}
/** The line break at the end of a line, if there is one. Browsers hide it. */
export function breakAtEnd(line: Node): ChildNode | undefined {
  const last = allPieces(line).at(-1)
  return last && isBreak(last) ? last : undefined
}
const startsLine = (above?: ChildNode) => !above || isBreak(above)
/** The pieces that browsers show. */
function piecesOf(line: Node): ChildNode[] {
  const hidden = breakAtEnd(line)
  return allPieces(line).filter((piece, index, { [index - 1]: above }) => {
    const isBlank = piece instanceof Text && !/[^ \n]/.test(piece.data)
    return piece !== hidden && !(isBlank && startsLine(above))
  })
}
export const isEmpty = (line: Node) => !piecesOf(line).length
export const isDivider = (line: Element) => piecesOf(line).length === 1 && !!line.querySelector('hr')

/** The pieces next to a range in these lines. Spaces at the start of a line don't count: browsers hide them. */
export function piecesBeside(range: Range, lines: Node[]) {
  const pieces = lines.flatMap(piecesOf)
  const startOf = (piece: ChildNode, index: number) =>
    startsLine(pieces[index - 1]) ? piece.textContent!.search(/[^ \n]|$/) : 0
  return {
    before: pieces.findLast((piece, index) => range.comparePoint(piece, startOf(piece, index)) < 0),
    after: pieces.find(piece => range.comparePoint(piece, piece.textContent!.length) > 0),
  }
}
const edgeOf = (range: Range, toStart: boolean) => {
  const edge = range.cloneRange()
  edge.collapse(toStart)
  return edge
}

/** After three clicks on a line, a range ends at the start of the next one. Ends such a range with the line, and returns true. */
export function endWithLine(range: Range, lines: Element[]): boolean {
  const { before } = piecesBeside(edgeOf(range, true), lines.slice(0, 1))
  const { before: last } = piecesBeside(edgeOf(range, false), lines.slice(-1))
  if (lines.length !== (last ? 1 : 2) || !startsLine(before) || !startsLine(last)) return false
  const line = partOf(lines[0]!, range)
  if (last) line.setEndBefore(last)
  if (!line.toString() || piecesOf(line.cloneContents()).some(isBreak)) return false
  range.setEnd(line.endContainer, line.endOffset)
  return true
}

/**
 * Whether browsers replace a range correctly with a composed word. They join several lines, delete a table if all its text is
 * selected, and Firefox drops the line break above an emptied last line.
 */
export function isForBrowser(range: Range, [line, ...others]: Element[]): boolean {
  if (!line || others.length || line.closest('table')) return false
  const { before, after } = piecesBeside(range, [line])
  return !before || !isBreak(before) || !!after
}

/** Whether the cursor's line can be joined with one beside it. Table cells stay apart, but an empty line beside a table can go. */
export const canJoin = (line: Element, next: Element) =>
  cellOf(line) === cellOf(next) || (isEmpty(line) && !cellOf(line))

/** Deletes a range, and joins its lines. Returns the cursor, and the format of the first deleted letter if it has no text left. */
export function deleteRange(range: Range, lines: HTMLElement[]) {
  const { before, after } = piecesBeside(edgeOf(range, true), lines.slice(0, 1))
  if (after instanceof Text && (after !== range.startContainer || startsLine(before))) range.setStart(after, 0)
  const parts = lines.map(line => partOf(line, range))
  const tables = new Set(lines.map(line => line.closest('table')))
  // An empty line goes, so that the next one keeps its format.
  const first = lines.find(line => !isEmpty(line)) ?? lines[0]!
  const cursor = parts[lines.indexOf(first)]!.cloneRange() // stays inside a bold text; the part itself would leave it
  for (const [index, line] of lines.entries()) {
    breakAtEnd(line)?.remove() // it would show if text followed
    parts[index]!.deleteContents()
    if (line === first) continue
    if (allPieces(line).length && cellOf(line) === cellOf(first)) first.append(...line.childNodes)
    if (isEmpty(line)) remove(line)
  }
  cursor.collapse(true)
  const link = [...first.querySelectorAll('a')].find(one => one.contains(cursor.startContainer))
  // Browsers type behind a link that ends here.
  if (link && !breakAtEnd(link) && !piecesBeside(cursor, [link]).after) cursor.setStartAfter(link)
  first.normalize()
  const isAround = (one: Element) => one.contains(cursor.startContainer)
  const emptied = [...first.querySelectorAll('*')].filter(one => !allPieces(one).length)
  for (const one of emptied) if (!isAround(one)) one.remove()
  const format = emptied.find(isAround)
  format?.remove()
  const last = breakAtEnd(first)
  if (last && cursor.comparePoint(last, 0) < 0) cursor.insertNode(newBreak())
  else last?.after(newBreak())
  if (isEmpty(first)) first.replaceChildren(newBreak())
  if (lines.length > 1) removeEmptyTables(tables, cursor)
  cursor.collapse(true)
  return { cursor, format }
}
/** Inserts text before the cursor, and a format around it. */
export function insertText(cursor: Range, text: string, format?: Element): void {
  const letters = new Text(text)
  if (format) [format, ...format.querySelectorAll('*')].at(-1)!.append(letters)
  cursor.insertNode(format ?? letters)
  cursor.setStart(letters, text.length)
  cursor.collapse(true)
}
/** The part of a line that is in the range. */
function partOf(line: Node, range: Range): Range {
  const part = new Range()
  part.selectNodeContents(line)
  if (line.contains(range.startContainer)) part.setStart(range.startContainer, range.startOffset)
  if (line.contains(range.endContainer)) part.setEnd(range.endContainer, range.endOffset)
  return part
}
/** Removes those tables that have nothing left. If the cursor is in one, a paragraph replaces it. */
function removeEmptyTables(tables: Iterable<Element | null>, cursor: Range): void {
  for (const table of tables) {
    if (!table || !allPieces(table).every(isBreak)) continue
    if (table.contains(cursor.startContainer)) {
      table.insertAdjacentHTML('beforebegin', '<p><br></p>')
      cursor.setStart(table.previousSibling!, 0)
    }
    table.remove()
  }
}
/** Removes a line, and its list or quote if that was all of it. Table cells stay. */
export function remove(line: Element): void {
  if (line.matches('td, th')) return line.replaceChildren(newBreak())
  const around = line.parentElement!
  line.remove()
  if (!around.childElementCount) remove(around)
}

/** At the edge of a line or format, browsers drop ordinary spaces. Replaces those beside a range with hard ones, or back. */
export function replaceSpaces(range: Range, lines: Node[], space: ' ' | '\xa0'): void {
  const { before, after } = piecesBeside(range, lines)
  const replace = (piece: ChildNode | undefined, at: number, next: number) => {
    if (!(piece instanceof Text) || !/[ \xa0]/.test(piece.data[at] ?? '')) return
    if (space === ' ' && !/\S/.test(piece.data[next] ?? '')) return // beside a space, or at the edge of a line
    piece.insertData(at, space) // replacing it would move the selection
    piece.deleteData(at + 1, 1)
  }
  const last = (before === range.startContainer ? range.startOffset : (before?.textContent!.length ?? 0)) - 1
  replace(before, last, last - 1)
  const first = after === range.endContainer ? range.endOffset : 0
  replace(after, first, first + 1)
}
