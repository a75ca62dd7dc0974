// Changes every control of an editor and saves. If the reply is lost, the editor must find out that all is stored. Reopened, it
// must show all changes.
import { expect } from 'vitest'
import type { app } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { openEditor, type Editing } from './editor'

interface Changes extends Editing {
  /** Runs before the first save. */
  before?: (opened: typeof app) => Promise<unknown>
}

export async function testEveryControl(address: PagePath, { before, ...editing }: Changes = {}): Promise<void> {
  const { app, shown, changeAll, send, save, reopen } = await openEditor(address, editing)
  await changeAll()
  await before?.(app)
  const chosen = await shown()
  expect(Object.keys(chosen).length).toBeGreaterThan(0)
  // Some editors save by two requests: after the first, only a part is stored.
  const outcome = () => ['own.request.stored', 'own.request.notStored'].find(app.shows)
  for (let requests = 0; requests < 2 && outcome() !== 'own.request.stored'; requests++) {
    app.loseNextReply()
    await send()
    // If money moves, a dialog says that no reply came. The outcome follows once it has closed.
    const dialog = () => app.element('common.confirm')?.closest('.dialog')
    await expect.poll(() => outcome() ?? dialog()).toBeTruthy()
    if (dialog()) await app.tap('common.confirm')
    await expect.poll(outcome).toBeDefined()
  }
  expect(outcome()).toBe('own.request.stored')
  expect(await shown()).toEqual(chosen)
  await save()
  await reopen()
  expect(await shown()).toEqual(chosen)
}
