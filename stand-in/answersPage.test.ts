/*
 * Walks one path through the choices in a fixed order, since each choice stays in force until the
 * next.
 */
import { expect, it } from 'vitest'
import { answersPage, replyAsChosen } from './answersPage'

const path = '/nomall/goods/tags'
const done: string[] = []
/**
 * `push` returns the new length, which is above 0, so the state is 1. `done` grows only when the
 * real reply runs, which shows whether a request was carried out.
 */
const ask = () => replyAsChosen(path, () => Promise.resolve(Response.json({ state: done.push(path) && 1 })))
const choose = (way: string) => answersPage(new URL(`http://stand-in/answers?path=${path}&as=${way}`))

it('lists the requested paths, and replies to each as chosen on the page', async () => {
  expect(choose('nothing')).not.toContain(path) // not requested yet
  expect(await (await ask())!.json()).toEqual({ state: 1 })
  expect(choose('nothing')).toContain(path)
  expect(await (await ask())!.json()).toMatchObject({ state: 0 })
  choose('refused')
  expect(await (await ask())!.json()).toMatchObject({ state: 2 })
  expect(done).toHaveLength(1)
  choose('lost')
  expect(await ask()).toBeUndefined()
  expect(done).toHaveLength(2)
  choose('usual')
  expect((await ask())!.ok).toBe(true)
})
