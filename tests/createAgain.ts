import { expect } from 'vitest'
import { app } from '@kit'

/** Loses the request that creates a record. The button then asks before it creates the record again, which this confirms. */
export async function createAgain(path: string, button = 'common.confirm'): Promise<void> {
  app.hold(path).lose()
  await app.tap(button)
  await app.see('own.request.unknownNew')
  await app.tap(button)
  await app.see('own.request.makeAgain')
  await app.tap('common.confirm')
}

/** Loses the reply to a creation. The button then asks before it creates the record again, which this doesn't confirm. */
export async function loseCreation(path: string): Promise<void> {
  app.loseNextReply()
  await app.tap('common.confirm')
  await app.see('own.request.unknownNew')
  await app.tap('common.confirm')
  await app.see('own.request.makeAgain')
  expect(app.requests(path)).toHaveLength(1)
}
