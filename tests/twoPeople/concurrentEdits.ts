// While a user changes one field of a record, a colleague changes all others. Both changes must be kept, whichever the field.
import { beforeAll, describe, expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import { picked } from '@/domain/records'
import type { PagePath } from '@/navigation/pages'
import type { World } from '../../stand-in/world'
import { openEditor, type Editing } from '../editor'

interface TwoPeople extends Editing {
  page: PagePath
  /** Controls that are merged as one field. */
  together?: readonly RegExp[]
  /** The editor stays open after a save. */
  stays?: boolean
  /** A colleague can delete the record. */
  isDeletable?: boolean
}

/** `before` and `after`: the stored data and the values on screen, before and after a save that changes all controls. */
async function openForTwo(page: PagePath, editing: Editing) {
  const editor = await openEditor(page, editing)
  const { app, shown, changeAll, send, save, reopen } = editor
  const asked = [...app.requests()]
  const look = async () => ({ stored: structuredClone(app.world), shows: await shown() })
  const store = (stored: World) => Object.assign(app.world, structuredClone(stored), { nextId: app.world.nextId })
  async function open({ stored }: { stored: World }) {
    store(stored)
    await reopen()
  }

  const first = { stored: structuredClone(app.world) }
  await changeAll()
  const earlier = app.requests().length
  await save()
  const reads = app.requests().slice(earlier)
  const sent = reads.pop()!
  // The request before a save loads the record. Both may have the same path, so `change` names a field that only the save has.
  const record = asked.findLast(({ path }) => path === reads.at(-1)?.path) ?? asked.at(-1)!
  const change = [sent.path, { [Object.keys(sent.fields).find(name => !(name in record.fields))!]: /^/ }] as const
  await reopen()
  const after = await look()
  await open(first)
  const before = await look()

  /** Saves. `fail` refuses the change or loses its reply. */
  async function failSave(fail: (held: ReturnType<typeof app.hold>) => void) {
    const held = app.hold(...change)
    await send()
    fail(held)
    await app.settled()
    if (app.element('common.confirm')?.closest('.dialog')) await app.tap('common.confirm')
  }
  return {
    ...editor,
    before,
    after,
    store,
    open,
    failSave,
    /** Delays the next load of the record. */
    holdReading: () => app.hold(record.path, record.fields),
    /** Makes the next save find that the record is gone. */
    deleteRecord() {
      for (const { path, fields } of reads) app.hold(path, fields).reply({ state: 1, data: {} })
    },
    async savesWhatItShows() {
      const chosen = await shown()
      await save()
      await reopen()
      expect(await shown()).toEqual(chosen)
    },
  }
}

/** Called from several test files, so that these tests run in parallel. */
export function testConcurrentEdits(editors: Record<string, TwoPeople>) {
  beforeAll(() => screen.viewport(390, 2000)) // a list renders only the rows in the viewport

  describe.each(Object.entries(editors))('%s', (_, { page, together = [], stays, isDeletable, ...editing }) => {
    let opened: ReturnType<typeof openForTwo> | undefined
    const editor = () => (opened ??= openForTwo(page, editing))

    it('merges the changes of both users', async () => {
      const { shown, change, save, reopen, store, open, before, after } = await editor()
      const areOne = (...names: string[]) => together.some(part => names.every(name => part.test(name)))
      // The user begins with `here`. Meanwhile the colleague saves `there`, in which all fields differ.
      let [here, there] = [before, after]
      let { shows } = here
      for (const field of Object.keys({ ...there.shows, ...here.shows })) {
        if (!(field in shows && field in here.shows)) {
          if (!(field in here.shows)) [here, there] = [there, here]
          await open(here)
        }
        // First saves this field with another value, usually that in `there`, so that the colleague changes only the other fields.
        store(here.stored)
        await change(field)
        await save()
        await reopen()

        const known = await shown()
        await change(field)
        const mine = Object.entries(await shown()).filter(
          ([name, value]) => value !== known[name] || areOne(name, field),
        )
        const both = { ...there.shows, ...Object.fromEntries(mine) }
        store(there.stored)
        await save()
        await reopen()
        shows = await shown()
        expect(shows, field).toMatchObject(picked(both, Object.keys(shows)))
        ;[here, there] = [there, here]
      }
    })

    it('keeps the changes after a failed save, and saves the old values if the user restores them', async () => {
      const { shown, changeAll, putBack, store, open, failSave, savesWhatItShows, before, after } = await editor()
      await open(before)
      await changeAll()
      const chosen = await shown()
      await failSave(({ lose }) => lose())
      expect(await shown(), 'values after a lost reply').toEqual(chosen)
      await failSave(({ reply }) => reply({ state: 0, msg: 'No' }))
      expect(await shown(), 'values after a refusal').toEqual(chosen)
      await putBack(before.shows)
      store(after.stored) // the colleague has saved the same changes
      await savesWhatItShows()
    })

    it("keeps the colleague's values if the user has undone his own changes", async () => {
      const { shown, changeAll, putBack, store, open, failSave, before, after } = await editor()
      await open(before)
      await changeAll()
      await putBack(before.shows)
      store(after.stored)
      await failSave(({ reply }) => reply({ state: 0, msg: 'No' })) // the save first loads the colleague's changes
      const shows = await shown()
      const pictures = Object.keys(shows).filter(name => shows[name]!.startsWith('http')) // can't be restored
      expect(shows).toEqual({ ...after.shows, ...picked(shows, pictures) })
    })

    it('keeps values that the user restores while the editor checks the outcome of a save', async () => {
      const { changeAll, putBack, store, open, failSave, holdReading, savesWhatItShows, before, after } = await editor()
      await open(before)
      await changeAll()
      let reading!: ReturnType<typeof holdReading>
      await failSave(({ lose }) => {
        reading = holdReading()
        lose()
      })
      await putBack(before.shows)
      store(after.stored)
      reading.reply()
      await savesWhatItShows()
    })

    if (stays)
      it('keeps values that the user restores after a save', async () => {
        const { changeAll, putBack, save, open, savesWhatItShows, before } = await editor()
        await open(before)
        await changeAll()
        await save()
        await putBack(before.shows)
        await savesWhatItShows()
      })

    if (isDeletable)
      it("doesn't recreate a deleted record", async () => {
        const { app, send, open, deleteRecord, before } = await editor()
        await open(before)
        deleteRecord()
        await send()
        await app.see('own.request.gone')
        expect({ ...app.world, nextId: 0 }).toEqual({ ...before.stored, nextId: 0 })
      })
  })
}
