/*
 * Checks when the privacy popup appears and which answer it passes on. `show` wraps the component
 * so that the phone is set up before it mounts, and each test replaces just the parts of
 * `platform` that it is about.
 */
import { expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { showPart } from '@kit'
import { usePhone, type PrivacyService } from '@/platform/phone'
import PrivacyAuth from './PrivacyAuth.vue'

/**
 * A phone that needs consent and accepts it at the first request.
 */
const platform: PrivacyService = {
  setting: async () => ({ needed: true, guide: 'Platform guide' }),
  agree: async () => true,
  showGuide: () => undefined,
}
/** Shows the component on a phone with this privacy service, or in a browser, which has none. */
const show = (props: { auto?: boolean; pname?: string }, privacy?: Partial<PrivacyService>) =>
  showPart(
    defineComponent({
      emits: ['agree', 'disagree'],
      setup(_, { emit }) {
        usePhone(privacy && { privacy: { ...platform, ...privacy } })
        // The wrapper declares no props, so Vue hands `auto` and `pname` down to `PrivacyAuth` as
        // attributes of its single root.
        return () => h(PrivacyAuth, { onAgree: () => emit('agree'), onDisagree: () => emit('disagree') })
      },
    }),
    props,
  )

// The last column lists the expected events. Without a need for consent the page hears `agree` at
// once; if the platform fails, it hears nothing, so an error never counts as consent.
it.each<[string, Partial<PrivacyService> | undefined, boolean, string[][]]>([
  ['in a browser', undefined, true, [['agree']]],
  ['if no consent is needed', { setting: async () => ({ needed: false, guide: '' }) }, true, [['agree']]],
  ["if the platform doesn't answer", { setting: () => Promise.reject(new Error('busy')) }, true, []],
  ['if the page wants no popup', {}, false, []],
])('shows no popup %s', async (_, privacy, auto, heard) => {
  const part = await show({ auto }, privacy)
  expect(part.shows('own.PrivacyAuth.title')).toBe(false)
  expect(part.heard).toEqual(heard)
})

it('keeps the popup open until the platform has recorded the consent', async () => {
  // The first request is turned down and later ones succeed.
  const agree = vi.fn<() => Promise<boolean>>().mockResolvedValueOnce(false).mockResolvedValue(true)
  const showGuide = vi.fn()
  const part = await show({}, { agree, showGuide })
  await part.tap('Platform guide')
  expect(showGuide).toHaveBeenCalledOnce()
  await part.tap('own.PrivacyAuth.agree')
  expect([part.shows('own.PrivacyAuth.title'), part.heard]).toEqual([true, []])
  await part.tap('own.PrivacyAuth.agree')
  await part.miss('own.PrivacyAuth.title')
  expect(part.heard).toEqual([['agree']])
})

it("shows the page's name for the guide instead of the platform's, and emits a refusal", async () => {
  const props = reactive({ pname: 'Our guide' })
  const part = await show(props, {})
  await part.see('Our guide')
  // The name changes while the popup is open, so it must be read from the prop on each render.
  props.pname = 'New guide'
  await part.see('New guide')
  await part.tap('own.PrivacyAuth.disagree')
  await part.miss('New guide')
  expect(part.heard).toEqual([['disagree']])
})
