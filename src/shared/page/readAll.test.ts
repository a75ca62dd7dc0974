import { describe, expect, it } from 'vitest'
import type { Answer } from '@/api/operation'
import { joinPages } from './joinPages'
import { readAll } from './readAll'

const none: Answer<number[]> = { ok: false, state: 0, msg: '', body: {} }
const refused: Answer<number[]> = { ...none, state: 5 }
const found = (value: number[]): Answer<number[]> => ({ ok: true, value, msg: '', body: undefined })

/**
 * Loads a list with two rows a page. Returns the `rows` or the state of a failure, and the requested pages (`asked`), grouped by
 * parallel requests.
 */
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

describe('loading every page of a list', () => {
  it.each([
    ['requests no further page if the first one is short', [[1]], [1], [[1]]],
    ['requests further pages in parallel', [[1, 2], [3, 4], [5]], [1, 2, 3, 4, 5], [[1], [2, 3, 4, 5]]],
    ['returns a row once if it has moved to the next page', [[1, 2], [2, 3], [4]], [1, 2, 3, 4], [[1], [2, 3, 4, 5]]],
    ['stops if the server repeats the first page', Array(9).fill([1, 2]), [1, 2], [[1], [2, 3, 4, 5]]],
    ['ignores a refusal of a page beyond the last one', [[1, 2], [3], refused], [1, 2, 3], [[1], [2, 3, 4, 5]]],
    ['fails if a page is refused', [[1, 2], refused, [3]], 5, [[1], [2, 3, 4, 5]]],
    ['ends the list at state 0', [[1, 2], none], [1, 2], [[1], [2, 3, 4, 5]]],
  ])('%s', async (_, pages, rows, asked) => expect(await all(pages)).toEqual({ rows, asked }))

  it('stops at the page that holds the wanted row', async () => {
    const until = (row: number) => row === 2
    expect(await all([[1, 2], [3, 4], [5]], { until })).toEqual({ rows: [1, 2], asked: [[1]] })
  })

  it('without ids, keeps equal rows and ends at a repeated page', async () => {
    const sale = () => ({ sold: 1 }) as unknown as number
    const pages = [[sale(), sale()], [sale(), 5], [sale(), sale()], [7]]
    expect((await all(pages, { idOf: undefined })).rows).toEqual([...pages[0]!, ...pages[1]!])
  })

  it('fails at state 0 while the list is incomplete', async () => {
    const isWhole = (rows: number[]) => rows.length >= 3
    expect((await all([[1, 2], none], { isWhole })).rows).toBe(0)
    expect((await all([[1, 2], [3, 4], none], { isWhole })).rows).toEqual([1, 2, 3, 4])
  })
})

it('ends a list only after several successive pages without a new row', () => {
  const { add } = joinPages<number>({ endsOn: 'empty', idOf: row => row }, 1)
  expect([[1], [1], [2], [2], [1]].map(page => add(page))).toEqual([false, false, false, false, true])
})
