/** Where the rows of a list begin: those that were drawn have told their heights, the others are taken to be like them. */
export function createRowTops(guess: number) {
  let usual = guess
  let isGuess = true
  let heights: (number | undefined)[] = []
  let tops = new Float64Array(1)
  /** `tops` holds up to this row. */
  let counted = 0

  const heightOf = (index: number) => heights[index] ?? usual
  function topOf(index: number): number {
    for (; counted < index; counted++) tops[counted + 1] = tops[counted]! + heightOf(counted)
    return tops[index]!
  }

  return {
    topOf,
    /** There are so many rows now; `was` says at which place a row stood before. */
    setLength(length: number, was: (index: number) => number | undefined = index => index) {
      heights = Array.from({ length }, (_, index) => heights[was(index) ?? -1])
      tops = new Float64Array(length + 1)
      counted = 0
    },
    /** Takes the heights of drawn rows. Says by how many px they move what stands below a line. */
    measured(found: readonly (readonly [index: number, height: number])[], line: number): number {
      const news = found.filter(([index, height]) => index < heights.length && heights[index] !== height)
      if (!news.length) return 0
      // Of one that was known, such as one that the user unfolds, the upper edge stays.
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
    /** The row that a line runs through; the first or last one if it runs beside them. */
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
