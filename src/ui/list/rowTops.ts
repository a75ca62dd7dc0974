/** Computes the top of each row. An unmeasured row gets the usual height: `guess`, later the median of the first measured ones. */
export function createRowTops(guess: number) {
  let usual = guess
  let isGuess = true
  let heights: (number | undefined)[] = []
  let tops = new Float64Array(1)
  /** `tops` is valid up to this row. */
  let counted = 0

  const heightOf = (index: number) => heights[index] ?? usual
  function topOf(index: number): number {
    for (; counted < index; counted++) tops[counted + 1] = tops[counted]! + heightOf(counted)
    return tops[index]!
  }

  return {
    topOf,
    /** Sets the number of rows. `was` maps each row to its former index, so that it keeps its height. */
    setLength(length: number, was: (index: number) => number | undefined) {
      heights = Array.from({ length }, (_, index) => heights[was(index) ?? -1])
      tops = new Float64Array(length + 1)
      counted = 0
    },
    /** Stores measured heights. Returns how far they move the rows below `line`, in px. */
    measured(found: readonly (readonly [index: number, height: number])[], line: number): number {
      const news = found.filter(([index, height]) => index < heights.length && heights[index] !== height)
      if (!news.length) return 0
      // The list scrolls by the result. So when a row across `line` is first measured, its lower edge stays in place. If its height
      // changes later, such as when the user unfolds it, its upper edge does.
      const isAbove = (index: number) => topOf(heights[index] === undefined ? index : index + 1) < line
      const moved = news
        .filter(([index]) => isAbove(index))
        .reduce((sum, [index, height]) => sum + height - heightOf(index), 0)
      for (const [index, height] of news) heights[index] = height
      if (isGuess) usual = news.map(([, height]) => height).sort((a, b) => a - b)[news.length >> 1]!
      counted = isGuess ? 0 : Math.min(counted, ...news.map(([index]) => index))
      isGuess = false
      return moved
    },
    /** The row at this position, or the nearest one. */
    rowAt(line: number): number {
      let first = 0
      let last = heights.length - 1
      while (first < last) {
        const middle = (first + last + 1) >> 1
        if (topOf(middle) <= line) first = middle
        else last = middle - 1
      }
      return first
    },
  }
}
