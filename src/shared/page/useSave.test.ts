import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { defineComponent, h, nextTick, provide, ref, shallowReactive } from 'vue'
import { openApp, showPart } from '@kit'
import type { Answer } from '@/api/operation'
import { entries, entryKey, nav } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { endSession } from '@/session/endSession'
import { store } from '@/session/store'
import { asIs, labelled, t } from '@/language'
import { clearNotices, isMasked, isBackEnabled, notice } from '@/ui/notice'
import { markUnprompted, quickTap } from '@/ui/overlay/lastTap'
import Popup from '@/ui/overlay/Popup.vue'
import { useForm } from './useForm'
import { useSave, type Saving } from './useSave'

const saved: Answer<number> = { ok: true, value: 7, msg: '', body: {} }
const refused = (msg: string): Answer<number> => ({ ok: false, state: 0, msg, body: {} })
const lost = (how: 'failed' | 'aborted'): Answer<number> => ({ ...refused(''), lost: how })

/** A page that saves; the test replies to one request after the other, once it was sent. */
async function page(whose?: Parameters<typeof useSave>[0]) {
  await openApp('profile/bank/bank')
  let saving!: ReturnType<typeof useSave>
  const visits = shallowReactive([whose])
  const Visit = defineComponent(
    ({ at }: { at: number }) => {
      saving = useSave(visits[at])
      return () => null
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
    async visitAgain(whose: Parameters<typeof useSave>[0]) {
      visits.push(whose)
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

/** What comes by itself doesn't hear another tap where the last one was: in other stories it does, since they are quick. */
function keepLateEchoes() {
  quickTap.unread = 10_000
  onTestFinished(() => {
    quickTap.unread = -Infinity
    markUnprompted()
  })
}

it('says the first thing that speaks against it, and neither asks nor sends', async () => {
  const { save, replies } = await page()
  const question = () => expect.fail('nobody knows yet what to ask')
  expect(await save({ checks: () => [false, 'No name', 'No price'], question })).toEqual({ done: false })
  expect([notice.value?.text, replies.length]).toEqual(['No name', 0])
})

describe('what holds by now is read first', () => {
  it('then judged, then asked about, then sent', async () => {
    let balance = 37.5
    const steps: string[] = []
    const { save, replies, reply, see, tap } = await page()
    const outcome = save({
      renew: async () => {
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
    expect([await outcome, steps]).toEqual([{ done: true, value: 7 }, ['read', 'judged 137.5']])
  })
  it.each([
    ['money moves', { moves: true }, 0, true],
    ['the question has stood long', {}, 11_000, true],
    ['it is answered at once', {}, 0, false],
  ])('once more after the answer where %s: %s', async (_, manner, stood, isAskedAnew) => {
    let balance = 83.5
    const { save, replies, see, tap } = await page()
    const options = { renew: async () => ({ ...saved, value: balance }), question: () => `From ${balance} to 5?` }
    const now = performance.now()
    const clock = vi.spyOn(performance, 'now').mockImplementation(() => now - stood)
    void save({ ...options, ...manner })
    await see('From 83.5 to 5?')
    clock.mockRestore()
    balance = 183.5
    await tap('common.confirm')
    if (isAskedAnew) {
      await see('From 183.5 to 5?')
      expect(replies).toEqual([])
      await tap('common.confirm')
    }
    await expect.poll(() => replies).toHaveLength(1)
  })
  it('and a second tap on the question before is no yes to the new one', async () => {
    let balance = 83.5
    const { save, replies, see, tap } = await page()
    void save({ moves: true, renew: async () => saved, question: () => `From ${balance} to 5?` })
    await see('From 83.5 to 5?')
    balance = 183.5
    keepLateEchoes()
    await tap('common.confirm')
    await see('From 183.5 to 5?')
    await tap('common.confirm')
    await see('From 183.5 to 5?')
    expect(replies).toEqual([])
  })
  it('and a question that opens late takes no tap that was meant for what lay there', async () => {
    const { save, see, shows, tap } = await page()
    quickTap.unseen = 60_000
    onTestFinished(() => void (quickTap.unseen = NaN))
    void save({ renew: async () => saved, question: 'Pause it?' })
    await see('Pause it?')
    await tap('common.confirm')
    expect(shows('Pause it?')).toBe(true)
    quickTap.unseen = NaN
  })
  it.each([
    ['could not be read', lost('failed'), 'own.request.notSaved'],
    ['is gone', { ...refused(''), isGone: true }, 'own.request.gone'],
    ['is refused', refused('Deleted yesterday'), 'Deleted yesterday'],
  ] as const)('and nothing is sent when it %s', async (_, answer, says) => {
    const { save, replies, see } = await page()
    expect([await save({ renew: async () => answer }), replies]).toEqual([{ done: false }, []])
    await see(says)
  })
  it('by whoever began it: another account hears nothing of it', async () => {
    let end!: (answer: Answer<number>) => void
    const { save, replies } = await page()
    const outcome = save({ renew: () => new Promise(resolve => (end = resolve)) })
    agent.agent_info = { ...agent.agent_info, account_id: 9 }
    end(lost('aborted'))
    expect([await outcome, replies, notice.value]).toEqual([{ done: false }, [], undefined])
  })
  it('and whoever steps back meanwhile can go on at once', async () => {
    let end!: (answer: Answer<number>) => void
    const { save, reply, replies, back } = await page()
    const outcome = save({ renew: () => new Promise(resolve => (end = resolve)), indicator: 'mask', done: 'Saved' })
    expect(isMasked.value).toBe(true)
    const title = entries.at(-1)!.title.value
    await back()
    end(saved)
    await expect.poll(() => replies).toHaveLength(1)
    expect([notice.value, isMasked.value]).toEqual([undefined, false])
    await reply(saved)
    // Elsewhere the words begin with what they are about.
    expect([await outcome, notice.value?.text]).toEqual([{ done: true, value: 7 }, `${title}：Saved`])
  })
  describe('while it hangs', () => {
    const hangs = () => new Promise<never>(() => {})
    it.each([
      ['who steps back has cancelled where money moves', { moves: true }, true],
      ['anything else goes on', {}, false],
    ])('%s', async (_, manner, isCancelled) => {
      const { save, replies, see, tap } = await page()
      const outcome = save({ renew: hangs, ...manner })
      const title = entries.at(-1)!.title.value
      await tap('own.back')
      if (isCancelled) await see(labelled(asIs(title), t('own.request.cancelled')))
      else expect(await Promise.race([outcome, new Promise(resolve => setTimeout(resolve, 50))])).toBeUndefined()
      expect(replies).toEqual([])
    })
    it('who goes on to another page has cancelled where money moves, though this one stays open below', async () => {
      const { save, replies, see } = await page()
      const outcome = save({ renew: hangs, moves: true })
      const title = entries.at(-1)!.title.value
      void nav.open('managementItem_15/order/list')
      await see(labelled(asIs(title), t('own.request.cancelled')))
      expect([await outcome, replies]).toEqual([{ done: false }, []])
    })
    it('who taps "Cancel" in the popup has cancelled', async () => {
      const { save, replies, see, tap } = await page()
      const show = ref(true)
      await showPart(() => h(Popup, { show: show.value, onCancel: () => (show.value = false) }), {})
      const outcome = save({ renew: hangs })
      await tap('common.cancel')
      await see('own.request.cancelled')
      expect([await outcome, replies, isMasked.value]).toEqual([{ done: false }, [], false])
    })
  })
})

it('what the last try came to is no longer said once the next one goes out', async () => {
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

it('what is said at a field goes as soon as its mistake is mended, typed or chosen', async () => {
  const { save, saving } = await page()
  const chosen = ref(0)
  await save({ checks: () => [!chosen.value && { text: 'Choose goods', at: 'goods' }] })
  expect(saving().faults.goods).toEqual({ text: 'Choose goods' })
  chosen.value = 2
  await expect.poll(() => saving().faults.goods).toBeUndefined()
})

it('of several things only those are asked about again that had no reply', async () => {
  const { save, replies, reply, see, tap } = await page()
  const first = save({ makes: [1, 2] })
  await reply(lost('failed'))
  await first
  const second = save({ makes: [3] })
  await reply(saved)
  await second
  void save({ makes: [3, 2] })
  await see('own.request.makeAgain')
  await tap('common.confirm')
  await expect.poll(() => replies).toHaveLength(3)
})

it('something new whose reply was lost is made again only after a question, also when it was refused since', async () => {
  const { save, replies, reply, see, tap } = await page()
  const first = save({ makes: true })
  await reply(lost('failed'))
  await first
  const second = save({ makes: true })
  await see('own.request.makeAgain')
  await tap('common.confirm')
  await reply(refused('No such goods'))
  await second
  const third = save({ makes: true })
  await see('own.request.makeAgain')
  await tap('common.cancel')
  expect([await third, replies.length]).toEqual([{ done: false }, 2])
})

it.each<[what: string, whose: Parameters<typeof useSave>[0], saving: Partial<Saving<number>>]>([
  ['a form', { form: useForm({ price: '45' }) }, {}],
  ['a page that leaves once it is saved', {}, { backAfter: 100 }],
])('of %s nothing can be changed until the outcome is known, but the way back answers', async (_, whose, saving) => {
  const { save, replies, reply } = await page(whose)
  const held = () => [isMasked.value, isBackEnabled.value]
  const leaves = saving.backAfter !== undefined
  const outcome = save({ done: 'Saved', ...saving })
  await expect.poll(() => replies).toHaveLength(1)
  expect(held()).toEqual([true, true])
  await reply(saved)
  await expect.poll(() => notice.value?.text).toBe('Saved')
  expect(held()).toEqual([leaves, true])
  await outcome
  expect(held()).toEqual([false, true])
})

it('two quick taps send one request', async () => {
  const { save, replies, reply } = await page()
  const first = save({ indicator: 'mask', done: 'Saved' })
  expect(await save()).toEqual({ done: false })
  await expect.poll(() => notice.value).toMatchObject({ kind: 'loading', mask: true })
  await reply(saved)
  expect(await first).toEqual({ done: true, value: 7 })
  expect([replies.length, notice.value?.text]).toEqual([1, 'Saved'])
})

describe('what is done with one row after another', () => {
  const later = (ms: number) => vi.spyOn(performance, 'now').mockReturnValue(performance.now() + ms)
  it('goes on side by side, and each outcome that comes late says which row it is about, in brief', async () => {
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
  it('leaves in sight what went wrong with another one, until that is tried again', async () => {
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
  it('takes back what kept the page from sending, whichever rows were marked then', async () => {
    const { save, reply } = await page()
    await save({ rows: [1], checks: () => ['Nothing to restock'] })
    expect(notice.value?.text).toBe('Nothing to restock')
    const outcome = save({ rows: [2], done: 'Restocked' })
    await reply(saved)
    await outcome
    expect(notice.value?.text).toBe('Restocked')
  })
  it("says which row it was while another row's sheet is open", async () => {
    const { save, reply } = await page()
    const outcome = save({ rows: [1], called: 'Cola', done: 'Saved' })
    await showPart(() => h(Popup, { show: true }), {})
    await reply(saved)
    await outcome
    expect(notice.value?.text).toBe(labelled(asIs('Cola'), 'Saved'))
  })
  it('takes the place of what has only read so far, which is given up in silence', async () => {
    const { save, replies, reply, see } = await page()
    let end!: (answer: Answer<number>) => void
    const first = save({ renew: () => new Promise(resolve => (end = resolve)) })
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
})

it('another tap while the page is about to leave finds it saved, not on its way', async () => {
  const { save, replies, reply } = await page()
  void save({ done: 'Saved', backAfter: 60_000 })
  await reply(saved)
  await expect.poll(() => notice.value?.text).toBe('Saved')
  const later = performance.now() + 1000
  vi.spyOn(performance, 'now').mockReturnValue(later)
  expect([await save(), replies.length, notice.value?.text]).toEqual([{ done: false }, 1, 'Saved'])
})

it('who has stepped back before it was saved can step back again at once', async () => {
  const { save, reply, tap } = await page()
  keepLateEchoes()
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

it('a question that is answered with no leaves everything open', async () => {
  const { save, replies, tap } = await page()
  const first = save({ question: 'Delete it?' })
  await tap('common.cancel')
  expect([await first, replies.length]).toEqual([{ done: false }, 0])
  void save({ question: 'Delete it?' })
  await tap('common.confirm')
  expect(replies).toHaveLength(1)
})

it('several requests go out one after the other, and end at the first that fails', async () => {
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

it('another account that has signed in meanwhile neither waits, nor hears the outcome, nor sends the rest', async () => {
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

it('sends nothing for who holds none of the rights that lead to the page', async () => {
  const { save, replies, saving } = await page({ may: ['productAdd', 'productEdit'] })
  store.pushRuleIds([34]) // to add products
  expect(saving().maySave.value).toBe(true)
  store.pushRuleIds([36]) // to delete them
  expect([saving().maySave.value, await save(), replies.length]).toEqual([false, { done: false }, 0])
})

describe('what did not succeed is never told as a success', () => {
  it.each([
    ["the server's words", refused('Too late'), undefined, 'Too late'],
    ['a server without words', refused(''), undefined, '操作失败'],
    ["the page's words", refused('Too late'), 'Not saved', 'Not saved'],
    ['a page that says nothing', refused('Too late'), '', undefined],
  ])('%s', async (_, answer, words, says) => {
    const { save, reply } = await page()
    const outcome = save({ indicator: true, done: 'Saved', ...(words !== undefined && { refused: words }) })
    await reply(answer)
    expect([await outcome, notice.value?.text]).toEqual([{ done: false }, says])
  })
})

describe('without a reply it may have happened', () => {
  it.each([
    ['the app says so', undefined, '没有收到结果，操作可能已生效，请刷新后确认'],
    ['the page says it in words of its own', 'Perhaps', 'Perhaps'],
  ])('%s', async (_, unknown, says) => {
    const { save, reply } = await page()
    const outcome = save({ refused: 'Not saved', ...(unknown && { unknown }) })
    await reply(lost('failed'))
    expect([await outcome, notice.value?.text]).toEqual([{ done: false, unknown: true }, says])
  })

  it('unless the server could not be reached, so that surely nothing was sent', async () => {
    const { save, reply, see } = await page()
    const outcome = save({ moves: true })
    await reply(lost('aborted'))
    await outcome
    await see('网络连接失败，请检查网络后重试')
  })

  describe('and the next reading tells', () => {
    /** The price was 5 and has been changed to 7, which nobody has answered. */
    async function loseReply() {
      const form = useForm({ price: '5', name: '' })
      const story = await page({ form, about: ['price'] })
      form.values.price = '7'
      const outcome = story.save()
      await story.reply(lost('failed'))
      await outcome
      return { ...story, form }
    }
    it.each([
      ['7', '', 'own.request.stored'],
      ['7', 'typed since', 'own.request.notStored'],
      ['5', '', 'own.request.notStored'],
    ] as const)('the server has %s, and "%s"', async (price, name, says) => {
      const { form, see } = await loseReply()
      form.values.name = name
      form.take({ price })
      await see(says)
      expect(form.values).toEqual({ price: '7', name })
    })
    it.each([
      ['7', 'own.request.stored'],
      ['5', 'own.request.wasLost'],
    ] as const)('who has opened the page again meanwhile, once: the server has %s', async (price, says) => {
      const { visitAgain } = await loseReply()
      const heard: (string | undefined)[] = []
      for (const about of ['another price', 'price', 'price']) {
        const form = useForm({ price: '5', name: '' })
        await visitAgain({ form, about: [about] })
        clearNotices()
        form.take({ price })
        heard.push(notice.value?.text)
      }
      expect(heard).toEqual([undefined, t(says), undefined])
    })
    it.each([
      ['another account', () => (agent.agent_info = { ...agent.agent_info, account_id: 9 })],
      ['who signs in anew', endSession],
    ])('but not %s', async (_, change) => {
      const { form } = await loseReply()
      clearNotices()
      change()
      form.take({ price: '7' })
      expect(notice.value).toBeUndefined()
    })
  })
})
