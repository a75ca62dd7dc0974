// Every control of an editor is changed once and saved; opened again, the editor shows the same. A control without any effect
// shows what it did before. Before that the replies are lost, and the editor finds out by itself that all is stored.
import { expect } from 'vitest'
import type { app } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { openEditor, type Editing } from './editor'

interface Changes extends Editing {
  /** What else is changed. */
  before?: (story: typeof app) => Promise<unknown>
}

export async function keepsEveryControl(address: PagePath, { before, ...editing }: Changes = {}): Promise<void> {
  const { app, shown, changeAll, send, save, reopen } = await openEditor(address, editing)
  await changeAll()
  await before?.(app)
  const chosen = await shown()
  expect(Object.keys(chosen).length).toBeGreaterThan(0)
  // What takes two requests is stored in part, and then as a whole.
  const told = () => ['own.request.stored', 'own.request.notStored'].find(app.shows)
  for (let requests = 0; requests < 2 && told() !== 'own.request.stored'; requests++) {
    app.loseNextReply()
    await send()
    await expect.poll(told).toBeDefined()
    if (app.element('common.confirm')?.closest('.dialog')) await app.tap('common.confirm')
  }
  expect(told()).toBe('own.request.stored')
  expect(await shown()).toEqual(chosen)
  await save()
  await reopen()
  expect(await shown()).toEqual(chosen)
}
