// Two people have one record open. Each of its fields is changed in turn while a colleague changes all the others: both changes
// stand. A save fails, and everything is changed back: what goes out then is what the page shows, whatever the colleague has done.
import { beforeAll, describe, expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import { picked } from '@/domain/records'
import type { PagePath } from '@/navigation/pages'
import type { World } from '../../stand-in/world'
import { openEditor, type Editing } from '../editor'

interface TwoPeople extends Editing {
  page: PagePath
  /** Names of controls that are one field: half of what each of them wants would be what nobody wants. */
  together?: readonly RegExp[]
  /** It stays open after a save. */
  stays?: boolean
  /** A colleague can delete it. */
  canGo?: boolean
}

/** An editor with what it shows of a record before and after every control was changed. */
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
  // The record is what the page has read last, by itself and for the save; what went out may have the same path.
  const record = asked.findLast(({ path }) => path === reads.at(-1)?.path) ?? asked.at(-1)!
  const change = [sent.path, { [Object.keys(sent.fields).find(name => !(name in record.fields))!]: /^/ }] as const
  await reopen()
  const after = await look()
  await open(first)
  const before = await look()

  /** Saves, and lets `fail` decide what becomes of that. */
  async function saveInVain(fail: (held: ReturnType<typeof app.hold>) => void) {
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
    saveInVain,
    /** Holds back what the page reads next. */
    holdReading: () => app.hold(record.path, record.fields),
    /** Whatever a save reads next is no longer there. */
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

/** One file a subject: they run side by side. */
export function tellOfTwoPeople(editors: Record<string, TwoPeople>) {
  beforeAll(() => screen.viewport(390, 2000)) // a list draws only the rows that show

  describe.each(Object.entries(editors))('%s', (_, { page, together = [], stays, canGo, ...editing }) => {
    let opened: ReturnType<typeof openForTwo> | undefined
    const story = () => (opened ??= openForTwo(page, editing))

    it('holds the changes of both', async () => {
      const { shown, change, save, reopen, store, open, before, after } = await story()
      const areOne = (...names: string[]) => together.some(part => names.every(name => part.test(name)))
      let [here, there] = [before, after]
      let { shows } = here
      for (const field of Object.keys({ ...there.shows, ...here.shows })) {
        if (!(field in shows && field in here.shows)) {
          if (!(field in here.shows)) [here, there] = [there, here]
          await open(here)
        }
        // Everything is as it was here, but for this field, which is as the colleague will leave it.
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

    it('keeps what was changed when a save fails, and what is changed back then', async () => {
      const { shown, changeAll, putBack, store, open, saveInVain, savesWhatItShows, before, after } = await story()
      await open(before)
      await changeAll()
      const chosen = await shown()
      await saveInVain(({ lose }) => lose())
      expect(await shown(), 'the connection was lost').toEqual(chosen)
      await saveInVain(({ reply }) => reply({ state: 0, msg: 'No' }))
      expect(await shown(), 'it was refused').toEqual(chosen)
      await putBack(before.shows)
      store(after.stored) // the colleague wants what was refused
      await savesWhatItShows()
    })

    it('leaves alone what was changed back before it was saved', async () => {
      const { shown, changeAll, putBack, store, open, saveInVain, before, after } = await story()
      await open(before)
      await changeAll()
      await putBack(before.shows)
      store(after.stored)
      await saveInVain(({ reply }) => reply({ state: 0, msg: 'No' })) // it has read what the colleague has done
      const shows = await shown()
      const pictures = Object.keys(shows).filter(name => shows[name]!.startsWith('http')) // can't be put back
      expect(shows).toEqual({ ...after.shows, ...picked(shows, pictures) })
    })

    it('keeps what is changed back while it reads what became of a save', async () => {
      const { changeAll, putBack, store, open, saveInVain, holdReading, savesWhatItShows, before, after } =
        await story()
      await open(before)
      await changeAll()
      let reading!: ReturnType<typeof holdReading>
      await saveInVain(({ lose }) => {
        reading = holdReading()
        lose()
      })
      await putBack(before.shows)
      store(after.stored)
      reading.reply()
      await savesWhatItShows()
    })

    if (stays)
      it('keeps what is changed back after a save', async () => {
        const { changeAll, putBack, save, open, savesWhatItShows, before } = await story()
        await open(before)
        await changeAll()
        await save()
        await putBack(before.shows)
        await savesWhatItShows()
      })

    if (canGo)
      it('is not made again by a save once a colleague has deleted it', async () => {
        const { app, send, open, deleteRecord, before } = await story()
        await open(before)
        deleteRecord()
        await send()
        await app.see('own.request.gone')
        expect({ ...app.world, nextId: 0 }).toEqual({ ...before.stored, nextId: 0 })
      })
  })
}
