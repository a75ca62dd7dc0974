import { describe, expect, it } from 'vitest'
import type { Answer } from '@/api/operation'
import { readAll } from './readAll'

const none: Answer<number[]> = { ok: false, state: 0, msg: '', body: {} }
const refused: Answer<number[]> = { ...none, state: 5 }
const found = (value: number[]): Answer<number[]> => ({ ok: true, value, msg: '', body: undefined })

/** A list in pages of two rows; `asked` holds the pages that were on their way together. */
async function all(pages: (number[] | Answer<number[]>)[], options: object = {}) {
  const asked: number[][] = []
  let together: number[] | undefined
  const answer = await readAll<number>({
    load(page) {
      if (!together) {
        asked.push((together = []))
        setTimeout(() => (together = undefined))
      }
      together.push(page)
      const reply = pages[page - 1] ?? []
      return new Promise(resolve => setTimeout(() => resolve(Array.isArray(reply) ? found(reply) : reply), 1))
    },
    endsOn: 2,
    idOf: row => row,
    ...options,
  })
  return { rows: answer.ok ? answer.value : answer.state, asked }
}

describe('every page of a list', () => {
  it.each([
    ['one page is asked for alone', [[1]], [1], [[1]]],
    ['further ones a few at once', [[1, 2], [3, 4], [5]], [1, 2, 3, 4, 5], [[1], [2, 3, 4, 5]]],
    ['a row that moved to the next page stands once', [[1, 2], [2, 3], [4]], [1, 2, 3, 4], [[1], [2, 3, 4, 5]]],
    ['a server that knows no pages is not asked without end', Array(9).fill([1, 2]), [1, 2], [[1], [2, 3, 4, 5]]],
    ['what lies behind the end does not matter', [[1, 2], [3], refused], [1, 2, 3], [[1], [2, 3, 4, 5]]],
    ['a refused page refuses all', [[1, 2], refused, [3]], 5, [[1], [2, 3, 4, 5]]],
    ['"nothing there" ends it', [[1, 2], none], [1, 2], [[1], [2, 3, 4, 5]]],
  ])('%s', async (_, pages, rows, asked) => expect(await all(pages)).toEqual({ rows, asked }))

  it('who looks for one row asks for nothing behind its page', async () => {
    const until = (row: number) => row === 2
    expect(await all([[1, 2], [3, 4], [5]], { until })).toEqual({ rows: [1, 2], asked: [[1]] })
  })

  it('rows without an id all stand, and a page that repeats an earlier one whole ends the list', async () => {
    const sale = () => ({ sold: 1 }) as unknown as number
    const pages = [[sale(), sale()], [sale(), 5], [sale(), sale()], [7]]
    expect((await all(pages, { idOf: undefined })).rows).toEqual([...pages[0]!, ...pages[1]!])
  })

  it('"nothing there" is a refusal while fewer rows came than are counted', async () => {
    const isWhole = (rows: number[]) => rows.length >= 3
    expect((await all([[1, 2], none], { isWhole })).rows).toBe(0)
    expect((await all([[1, 2], [3, 4], none], { isWhole })).rows).toEqual([1, 2, 3, 4])
  })
})
