import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { defineComponent, h, nextTick, provide, ref, shallowReactive, type Component, type VNode } from 'vue'
import { openApp, showPart } from '@kit'
import type { Answer } from '@/api/operation'
import { entries, entryKey, nav } from '@/navigation/pageStack'
import { hasUnsaved } from '@/navigation/unsaved'
import { agent } from '@/session/agent'
import { endSession } from '@/session/endSession'
import { store } from '@/session/store'
import { asIs, labelled, t } from '@/language'
import NumberField from '@/ui/form/NumberField.vue'
import { clearNotices, isMasked, isBackEnabled, notice } from '@/ui/notice'
import { markUnprompted, tapLimits } from '@/ui/overlay/lastTap'
import Popup from '@/ui/overlay/Popup.vue'
import { aContact } from '../../../stand-in/records/machines'
import { useForm } from './useForm'
import { useSave, type Saving } from './useSave'

const saved: Answer<number> = { ok: true, value: 7, msg: '', body: {} }
const refused = (msg: string): Answer<number> => ({ ok: false, state: 0, msg, body: {} })
const lost = (how: 'failed' | 'aborted'): Answer<number> => ({ ...refused(''), lost: how })

/** Opens a page with `useSave`. `reply` answers its requests in turn. */
async function page(options?: Parameters<typeof useSave>[0], render: () => VNode | null = () => null) {
  await openApp('profile/bank/bank')
  let saving!: ReturnType<typeof useSave>
  const visits = shallowReactive([options])
  const Visit = defineComponent(
    ({ at }: { at: number }) => {
      saving = useSave(visits[at])
      return render
    },
    { props: { at: { type: Number, required: true } } },
  )
  const Page = defineComponent(() => {
    provide(entryKey, entries.at(-1)!)
    return () => visits.map((_, at) => h(Visit, { at }))
  })
  const part = await showPart(Page, {})
  const replies: ((answer: Answer<number>) => void)[] = []
  const send = () => new Promise<Answer<number>>(resolve => replies.push(resolve))
  let answered = 0
  return {
    ...part,
    async visitAgain(options: Parameters<typeof useSave>[0]) {
      visits.push(options)
      await nextTick()
    },
    replies,
    send,
    async reply(answer: Answer<number>) {
      await vi.waitFor(() => replies[answered]!(answer))
      answered++
    },
    saving: () => saving,
    save: (options: Partial<Saving<number>> = {}) => saving.save({ send, ...options }),
  }
}

/** Ignores quick taps on a message that opens unprompted, as the app does. The kit switches that off, since tests tap fast. */
function ignoreQuickTaps() {
  tapLimits.unread = 10_000
  onTestFinished(() => {
    tapLimits.unread = -Infinity
    markUnprompted()
  })
}

it('shows the first error, and neither asks nor sends', async () => {
  const { save, replies } = await page()
  const question = () => expect.fail('the user is asked although a check has failed')
  expect(await save({ checks: () => [false, 'No name', 'No price'], question })).toEqual({ done: false })
  expect([notice.value?.text, replies.length]).toEqual(['No name', 0])
})

it('leaves a form as it is while the user corrects an error', async () => {
  const contact = aContact({
    customer_title: 'Day shift',
    customer_mobile: '139',
    customer_pic: '/a.png',
    customer_qr: '/b.png',
  })
  const app = await openApp('managementItem_17/service/service', { contacts: [contact] })
  await app.tap('Day shift')
  await app.tap('common.edit')
  expect(hasUnsaved()).toBe(false)
  await app.fill('pages.customerService.name', '')
  expect(hasUnsaved()).toBe(true) // the browser asks before the user closes the window
  app.world.contacts[0]!.customer_mobile = '140'
  await app.tap('common.confirm')
  await app.see('pages.customerService.nameTip')
  expect(app.value('pages.market.phoneNumber')).toBe('139')
  await app.fill('pages.customerService.name', 'Late shift')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.world.contacts[0]).toMatchObject({ customer_title: 'Late shift', customer_mobile: '140' })
})

describe('a save that reloads its data first', () => {
  it('then checks, asks and sends, in this order', async () => {
    let balance = 37.5
    const steps: string[] = []
    const { save, replies, reply, see, tap } = await page()
    const outcome = save({
      reload: async () => {
        steps.push('read')
        balance = 137.5
        return saved
      },
      checks: () => {
        steps.push(`judged ${balance}`)
        return []
      },
      question: () => `From ${balance} to 40?`,
    })
    await see('From 137.5 to 40?')
    expect(replies).toEqual([])
    await tap('common.confirm')
    await reply(saved)
    expect([await outcome, steps]).toEqual([{ done: true, value: 7 }, ['judged 37.5', 'read', 'judged 137.5']])
  })
  it.each([
    ['reloads again after the user has confirmed, if money moves', { moves: true }, 0, true],
    ['reloads again after the user has confirmed, if the question was open for 11 s', {}, 11_000, true],
    ["doesn't reload again if the user confirms at once", {}, 0, false],
  ])('%s', async (_, extra, openFor, asksAgain) => {
    let balance = 83.5
    const { save, replies, see, tap } = await page()
    const options = { reload: async () => ({ ...saved, value: balance }), question: () => `From ${balance} to 5?` }
    const now = performance.now()
    const clock = vi.spyOn(performance, 'now').mockImplementation(() => now - openFor)
    void save({ ...options, ...extra })
    await see('From 83.5 to 5?')
    clock.mockRestore() // now the question seems to have been open for `openFor` ms
    balance = 183.5
    await tap('common.confirm')
    if (asksAgain) {
      await see('From 183.5 to 5?')
      expect(replies).toEqual([])
      await tap('common.confirm')
    }
    await expect.poll(() => replies).toHaveLength(1)
  })
  it("if it has to ask again, a double tap on the first question doesn't confirm the second", async () => {
    let balance = 83.5
    const { save, replies, see, tap } = await page()
    void save({ moves: true, reload: async () => saved, question: () => `From ${balance} to 5?` })
    await see('From 83.5 to 5?')
    balance = 183.5
    ignoreQuickTaps()
    await tap('common.confirm')
    await see('From 183.5 to 5?')
    await tap('common.confirm')
    await see('From 183.5 to 5?')
    expect(replies).toEqual([])
  })
  it('ignores a tap that was meant for the page if the question opens late', async () => {
    const { save, see, shows, tap } = await page()
    tapLimits.unseen = 60_000
    onTestFinished(() => void (tapLimits.unseen = NaN))
    void save({ reload: async () => saved, question: 'Pause it?' })
    await see('Pause it?')
    await tap('common.confirm')
    expect(shows('Pause it?')).toBe(true)
    tapLimits.unseen = NaN
  })
  it.each([
    ['fails to load', lost('failed'), 'own.request.notSaved'],
    ['can’t be loaded because there is no connection', lost('aborted'), 'own.request.failed'],
    ['is gone', { ...refused(''), isGone: true }, 'own.request.gone'],
    ['is refused', refused('Deleted yesterday'), 'Deleted yesterday'],
  ] as const)('sends nothing if the record %s', async (_, answer, says) => {
    const { save, replies, see } = await page()
    expect([await save({ reload: async () => answer }), replies]).toEqual([{ done: false }, []])
    await see(says)
  })
  it('shows no message to another account that has signed in meanwhile', async () => {
    let end!: (answer: Answer<number>) => void
    const { save, replies } = await page()
    const outcome = save({ reload: () => new Promise(resolve => (end = resolve)) })
    await expect.poll(() => end).toBeDefined()
    agent.agent_info = { ...agent.agent_info, account_id: 9 }
    end(lost('aborted'))
    expect([await outcome, replies, notice.value]).toEqual([{ done: false }, [], undefined])
  })
  it('lets the user go back during the reload, and then names the page in the message', async () => {
    let end!: (answer: Answer<number>) => void
    const { save, reply, replies, back } = await page()
    const outcome = save({ reload: () => new Promise(resolve => (end = resolve)), indicator: 'mask', done: 'Saved' })
    expect(isMasked.value).toBe(true)
    const title = entries.at(-1)!.title.value
    await back()
    end(saved)
    await expect.poll(() => replies).toHaveLength(1)
    expect([notice.value, isMasked.value]).toEqual([undefined, false])
    await reply(saved)
    expect([await outcome, notice.value?.text]).toEqual([{ done: true, value: 7 }, `${title}：Saved`])
  })
  describe('while the reload hangs', () => {
    const hangs = () => new Promise<never>(() => {})
    it.each([
      ['going back cancels a payment', { moves: true }, true],
      ['going back cancels no other change', {}, false],
    ])('%s', async (_, extra, isCancelled) => {
      const { save, replies, see, tap } = await page()
      const outcome = save({ reload: hangs, ...extra })
      const title = entries.at(-1)!.title.value
      await tap('own.back')
      if (isCancelled) await see(labelled(asIs(title), t('own.request.cancelled')))
      else expect(await Promise.race([outcome, new Promise(resolve => setTimeout(resolve, 50))])).toBeUndefined()
      expect(replies).toEqual([])
    })
    it('opening another page cancels a payment, too', async () => {
      const { save, replies, see } = await page()
      const outcome = save({ reload: hangs, moves: true })
      const title = entries.at(-1)!.title.value
      void nav.open('managementItem_15/order/list')
      await see(labelled(asIs(title), t('own.request.cancelled')))
      expect([await outcome, replies]).toEqual([{ done: false }, []])
    })
    it('"Cancel" in a popup cancels any change', async () => {
      const { save, replies, see, tap } = await page()
      const show = ref(true)
      await showPart(() => h(Popup, { show: show.value, onCancel: () => (show.value = false) }), {})
      const outcome = save({ reload: hangs })
      await tap('common.cancel')
      await see('own.request.cancelled')
      expect([await outcome, replies, isMasked.value]).toEqual([{ done: false }, [], false])
    })
  })
})

it('removes the message of the last attempt on the next one', async () => {
  const { save, reply } = await page()
  const first = save()
  await reply(refused('No such goods'))
  await first
  expect(notice.value?.text).toBe('No such goods')
  const second = save()
  await reply(saved)
  await second
  expect(notice.value).toBeUndefined()
})

it('removes the error at a field as soon as it is fixed', async () => {
  const { save, saving } = await page()
  const chosen = ref(0)
  await save({ checks: () => [!chosen.value && { text: 'Choose goods', at: 'goods' }] })
  expect(saving().faults.goods).toEqual({ text: 'Choose goods' })
  chosen.value = 2
  await expect.poll(() => saving().faults.goods).toBeUndefined()
})

it('asks before it creates a record again after a lost reply, but not before it creates another one', async () => {
  const { save, replies, reply, see, tap } = await page()
  const first = save({ creates: [1, 2] })
  await reply(lost('failed'))
  await first
  const second = save({ creates: [3] })
  await reply(saved)
  await second
  void save({ creates: [3, 2] })
  await see('own.request.makeAgain')
  await tap('common.confirm')
  await expect.poll(() => replies).toHaveLength(3)
})

it('asks before it creates a record again, even if a refusal came after the lost reply', async () => {
  const { save, replies, reply, see, tap } = await page()
  const first = save({ creates: true })
  await reply(lost('failed'))
  await first
  const second = save({ creates: true })
  await see('own.request.makeAgain')
  await tap('common.confirm')
  await reply(refused('No such goods'))
  await second
  const third = save({ creates: true })
  await see('own.request.makeAgain')
  await tap('common.cancel')
  expect([await third, replies.length]).toEqual([{ done: false }, 2])
})

it.each<[what: string, options: Parameters<typeof useSave>[0], saving: Partial<Saving<number>>]>([
  ['until the outcome is known, if the page has a form', { form: useForm({ price: '45' }) }, {}],
  ['until the page has closed, if it closes after the save', {}, { backAfter: 100 }],
])('blocks all but "Back" %s', async (_, options, saving) => {
  const { save, replies, reply } = await page(options)
  const blocked = () => [isMasked.value, isBackEnabled.value]
  const leaves = saving.backAfter !== undefined
  const outcome = save({ done: 'Saved', ...saving })
  await expect.poll(() => replies).toHaveLength(1)
  expect(blocked()).toEqual([true, true])
  await reply(saved)
  await expect.poll(() => notice.value?.text).toBe('Saved')
  expect(blocked()).toEqual([leaves, true])
  await outcome
  expect(blocked()).toEqual([false, true])
})

it('sends one request on a double tap', async () => {
  const { save, replies, reply } = await page()
  const first = save({ indicator: 'mask', done: 'Saved' })
  expect(await save()).toEqual({ done: false })
  await expect.poll(() => notice.value).toMatchObject({ kind: 'loading', mask: true })
  await reply(saved)
  expect(await first).toEqual({ done: true, value: 7 })
  expect([replies.length, notice.value?.text]).toEqual([1, 'Saved'])
})

describe('several changes on one page', () => {
  const later = (ms: number) => vi.spyOn(performance, 'now').mockReturnValue(performance.now() + ms)
  it('run in parallel for different rows, and all but the latest name their row in the message', async () => {
    const { save, replies, reply } = await page()
    const called = 'International Airport T2,\ncoffee in the arrivals hall beside gate 12'
    const first = save({ rows: [1], called, done: 'Saved' })
    const second = save({ rows: [2, 3], called: 'Fanta', done: 'Saved' })
    await expect.poll(() => replies).toHaveLength(2)
    expect([await save({ rows: [3] }), replies.length]).toEqual([{ done: false }, 2])
    await reply(saved)
    await first
    expect(notice.value?.text).toBe(labelled(asIs('International Airport T2, coff… hall beside gate 12'), 'Saved'))
    await reply(saved)
    await second
    expect(notice.value?.text).toBe('Saved')
  })
  it('keep the error of one row visible until that row is saved again', async () => {
    const { save, reply } = await page()
    const next = async (row: number, called: string, answer: Answer<number>) => {
      const outcome = save({ rows: [row], called, done: 'Saved' })
      await reply(answer)
      await outcome
      return notice.value?.text
    }
    expect(await next(1, 'Cola', refused('Too late'))).toBe('Too late')
    const fanta = next(2, 'Fanta', saved)
    expect(notice.value?.text).toBe(labelled(asIs('Cola'), 'Too late'))
    expect(await fanta).toBe([labelled(asIs('Cola'), 'Too late'), labelled(asIs('Fanta'), 'Saved')].join('\n'))
    expect(await next(1, 'Cola', saved)).toBe('Saved')
  })
  it('a new change replaces the error of an unsent one, even if their rows differ', async () => {
    const { save, reply } = await page()
    await save({ rows: [1], checks: () => ['Nothing to restock'] })
    expect(notice.value?.text).toBe('Nothing to restock')
    const outcome = save({ rows: [2], done: 'Restocked' })
    await reply(saved)
    await outcome
    expect(notice.value?.text).toBe('Restocked')
  })
  it('name their row in the message while a popup is open', async () => {
    const { save, reply } = await page()
    const outcome = save({ rows: [1], called: 'Cola', done: 'Saved' })
    await showPart(() => h(Popup, { show: true }), {})
    await reply(saved)
    await outcome
    expect(notice.value?.text).toBe(labelled(asIs('Cola'), 'Saved'))
  })
  it('a new change replaces an unsent one, but is refused while one is in flight', async () => {
    const { save, replies, reply, see } = await page()
    let end!: (answer: Answer<number>) => void
    const first = save({ reload: () => new Promise(resolve => (end = resolve)) })
    later(1000)
    const second = save({ done: 'Saved' })
    await expect.poll(() => replies).toHaveLength(1)
    end(lost('failed'))
    expect(await first).toEqual({ done: false })
    later(1000)
    expect([await save(), replies.length]).toEqual([{ done: false }, 1])
    await see('own.request.stillSending')
    await reply(saved)
    await second
    expect(notice.value?.text).toBe('Saved')
  })
  it('a new change with an error is reported at once, and leaves an unsent one alone', async () => {
    const { save, replies } = await page()
    const ends: ((answer: Answer<number>) => void)[] = []
    const reload = () => new Promise<Answer<number>>(resolve => ends.push(resolve))
    void save({ reload })
    later(1000)
    const outcome = save({ reload, checks: () => ['No name'] })
    expect(notice.value?.text).toBe('No name')
    expect([await outcome, ends.length]).toEqual([{ done: false }, 1])
    ends[0]!(saved)
    await expect.poll(() => replies).toHaveLength(1)
  })
  it('another action of the page leaves an unsent form alone', async () => {
    const { save, visitAgain, replies } = await page({ form: useForm({ price: '5' }) })
    let end!: (answer: Answer<number>) => void
    void save({ reload: () => new Promise(resolve => (end = resolve)) })
    await visitAgain({})
    later(1000)
    void save()
    await expect.poll(() => replies).toHaveLength(1)
    end(saved)
    await expect.poll(() => replies).toHaveLength(2)
  })
})

it('ignores another tap while the page closes after a save', async () => {
  const { save, replies, reply } = await page()
  void save({ done: 'Saved', backAfter: 60_000 })
  await reply(saved)
  await expect.poll(() => notice.value?.text).toBe('Saved')
  const later = performance.now() + 1000
  vi.spyOn(performance, 'now').mockReturnValue(later)
  expect([await save(), replies.length, notice.value?.text]).toEqual([{ done: false }, 1, 'Saved'])
})

it('a reply that arrives after the page has closed doesn’t block the next tap on "Back"', async () => {
  const { save, reply, tap } = await page()
  ignoreQuickTaps()
  const outcome = save()
  const left = document.querySelector('.page:not(.under)')!
  await tap('own.back')
  await expect.poll(() => left.isConnected).toBe(false)
  await reply(saved)
  await outcome
  const below = entries.at(-1)
  void nav.open('managementItem_15/order/list')
  await expect.poll(() => entries.at(-1)).not.toBe(below)
  await tap('own.back')
  await expect.poll(() => entries.at(-1)).toBe(below)
})

it('asks again on the next attempt if the user has cancelled the question', async () => {
  const { save, replies, see, tap } = await page()
  Object.assign(entries.at(-1)!.query, { machine_title: 'Hall' })
  const first = save({ question: 'Delete it?', called: 'Lane 02' })
  await see('Lane 02 Delete it?')
  await tap('common.cancel')
  expect([await first, replies.length]).toEqual([{ done: false }, 0])
  void save({ question: 'Delete it?' })
  await tap('common.confirm')
  expect(replies).toHaveLength(1)
})

it('sends several requests in sequence, until one fails', async () => {
  const { save, send, reply } = await page()
  const sent: string[] = []
  const request = (name: string) => () => {
    sent.push(name)
    return send()
  }
  const outcome = save({ send: [request('goods'), request('prices'), request('stock')], done: 'Saved' })
  await reply(saved)
  await reply(refused('Too late'))
  expect([await outcome, notice.value?.text, sent]).toEqual([{ done: false }, 'Too late', ['goods', 'prices']])
})

it('ends a save once another account has signed in, and neither blocks nor informs that account', async () => {
  const { save, send, replies, reply } = await page()
  const outcome = save({ send: [send, () => expect.fail()], done: 'Saved' })
  await expect.poll(() => replies).toHaveLength(1)
  agent.agent_info = { ...agent.agent_info, account_id: 9 }
  const theirs = save({ done: 'Theirs' })
  await reply(saved)
  expect([await outcome, notice.value]).toEqual([{ done: false }, undefined])
  await reply(saved)
  expect([await theirs, notice.value?.text]).toEqual([{ done: true, value: 7 }, 'Theirs'])
})

it('sends nothing if the account has none of the rights that allow it', async () => {
  const { save, replies, saving } = await page({ may: ['productAdd', 'productEdit'] })
  store.pushRuleIds([34]) // only the right to add products
  expect(saving().maySave.value).toBe(true)
  store.pushRuleIds([36]) // only the right to delete them
  expect([saving().maySave.value, await save(), replies.length]).toEqual([false, { done: false }, 0])
})

describe('after a refusal the user reads', () => {
  it.each([
    ["the server's message", refused('Too late'), undefined, 'Too late'],
    ['a general message if the server sends none', refused(''), undefined, '操作失败'],
    ["the page's own message", refused('Too late'), 'Not saved', 'Not saved'],
    ['nothing if the page wants no message', refused('Too late'), '', undefined],
  ])('%s', async (_, answer, words, says) => {
    const { save, reply } = await page()
    const outcome = save({ indicator: true, done: 'Saved', ...(words !== undefined && { refused: words }) })
    await reply(answer)
    expect([await outcome, notice.value?.text]).toEqual([{ done: false }, says])
  })
})

describe('without a reply the change may have been made', () => {
  it.each([
    ['the app says so', undefined, '没有收到结果，操作可能已生效，请刷新后确认'],
    ['the app says so in the page’s own words', 'Perhaps', 'Perhaps'],
  ])('%s', async (_, unknown, says) => {
    const { save, reply } = await page()
    const outcome = save({ refused: 'Not saved', ...(unknown && { unknown }) })
    await reply(lost('failed'))
    expect([await outcome, notice.value?.text]).toEqual([{ done: false, unknown: true }, says])
  })

  it('unless the server could not be reached: then the app says that there is no connection', async () => {
    const { save, reply, see } = await page()
    const outcome = save({ moves: true })
    await reply(lost('aborted'))
    expect(await outcome).toEqual({ done: false })
    await see('网络连接失败，请检查网络后重试')
  })

  describe('and the next load tells the outcome', () => {
    /** The user has changed the price from 5 to 7, and the reply was lost. */
    async function loseReply(render?: () => VNode, saving: Partial<Saving<number>> = {}) {
      const form = useForm({ price: '5', name: '' })
      const tested = await page({ form, record: ['price'] }, render)
      form.values.price = '7'
      const outcome = tested.save(saving)
      await tested.reply(lost('failed'))
      await outcome
      return { ...tested, form }
    }
    it.each([
      ['7', '', 'own.request.stored'],
      ['7', 'typed since', 'own.request.notStored'],
      ['5', '', 'own.request.notStored'],
    ] as const)(
      'for everything typed so far, if the page is still open: price on the server %s, name "%s": %s',
      async (price, name, says) => {
        const { form, see } = await loseReply()
        form.values.name = name
        form.take({ price })
        await see(says)
        expect(form.values).toEqual({ price: '7', name })
      },
    )
    it('once the user has closed the dialog that announced it, which stays if he opens another page', async () => {
      const { at, form, see, tap } = await loseReply(undefined, { moves: true })
      await see('own.request.unknown')
      void nav.open('profile/license/license')
      await at('profile/license/license')
      await see('own.request.unknown')
      form.take({ price: '7' })
      expect(notice.value).toBeUndefined()
      await tap('common.confirm')
      await see('own.request.stored')
    })
    it('but doesn’t say that all is saved while an amount is being typed', async () => {
      const { form } = await loseReply(() => h(NumberField as Component, { modelValue: '3', label: 'Typed' }))
      clearNotices()
      const field = document.querySelector<HTMLInputElement>('[aria-label=Typed]')!
      field.focus()
      form.take({ price: '7' })
      expect(notice.value).toBeUndefined()
      field.blur()
      form.take({ price: '7' })
      expect(notice.value?.text).toBe(t('own.request.stored'))
    })
    it.each([
      ['7', 'own.request.stored'],
      ['5', 'own.request.wasLost'],
      ['9', 'own.request.changed'],
    ] as const)('once, if the page was opened again: price on the server %s: %s', async (price, says) => {
      const { visitAgain } = await loseReply()
      const heard: (string | undefined)[] = []
      for (const name of ['another price', 'price', 'price']) {
        const form = useForm({ price: '5', name: '' })
        await visitAgain({ form, record: [name] })
        clearNotices()
        form.take({ price })
        heard.push(notice.value?.text)
      }
      expect(heard).toEqual([undefined, t(says), undefined])
    })
    it.each([
      ['another account', () => (agent.agent_info = { ...agent.agent_info, account_id: 9 })],
      ['a new session', endSession],
    ])('but not to %s', async (_, change) => {
      const { form } = await loseReply()
      clearNotices()
      change()
      form.take({ price: '7' })
      expect(notice.value).toBeUndefined()
    })
  })
})
