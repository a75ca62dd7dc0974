// Every control of an editor is changed once and saved; opened again, the editor shows the same. A control without any effect
// shows what it did before.
import { expect } from 'vitest'
import type { app } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { openEditor, type Editing } from './editor'

interface Changes extends Editing {
  /** What else is changed. */
  before?: (story: typeof app) => Promise<unknown>
}

export async function keepsEveryControl(address: PagePath, { before, ...editing }: Changes = {}): Promise<void> {
  const { app, shown, changeAll, save, reopen } = await openEditor(address, editing)
  await changeAll()
  await before?.(app)
  const chosen = await shown()
  expect(Object.keys(chosen).length).toBeGreaterThan(0)
  await save()
  await reopen()
  expect(await shown()).toEqual(chosen)
}
