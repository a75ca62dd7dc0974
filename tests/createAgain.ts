import { expect } from 'vitest'
import { app } from '@kit'

/** Loses the request that creates a record. The button then asks before it creates the record again, and sends nothing yet. */
export async function loseCreation(path: string, button = 'common.confirm'): Promise<void> {
  const before = app.requests(path).length
  app.hold(path).lose()
  await app.tap(button)
  await app.see('own.request.unknownNew')
  await app.tap(button)
  await app.see('own.request.makeAgain')
  expect(app.requests(path)).toHaveLength(before + 1)
}

/** The same, but confirms that the record is created again. */
export async function createAgain(path: string, button?: string): Promise<void> {
  await loseCreation(path, button)
  await app.tap('common.confirm')
}
