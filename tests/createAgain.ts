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
