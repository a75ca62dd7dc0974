import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { entries, nav } from '@/navigation/pageStack'
import type { PageAddress } from '@/navigation/pages'

const home = 'pages/index/index'
const centre = 'profile/profile/profile'
const regions = 'profile/areaSelect/areaSelect'
const first = 'profile/dataFillIn/dataFillIn'
const result = 'profile/updateSuccess/updateSuccess'
const mainland = [first, 'profile/dataFillIn/dataFillInNext', 'profile/dataFillIn/checkData'] as const

async function open([base, ...pages]: readonly PageAddress[], query = {}) {
  const app = await openApp(base!)
  for (const page of pages) {
    void nav.open(page)
    await app.at(page)
  }
  void nav.open(result, query)
  await app.at(result)
  return app
}
const openPages = () => entries.map(({ address }) => address)

describe('going back skips', () => {
  it.each<[who: string, pages: readonly PageAddress[], query: object, stays: PageAddress[]]>([
    ['the list of regions', [home, centre, regions], { pay_type: 'tw' }, [home, centre]],
    ['the mainland forms and the list of regions', [home, centre, regions, ...mainland], {}, [home, centre]],
    ['the mainland forms, opened without the list of regions', [home, ...mainland], {}, [home]],
    [
      'nothing if the personal centre has opened the result',
      [home, centre],
      { pay_type: 'sh', state: 'INIT' },
      [home, centre],
    ],
  ])('%s', async (_, pages, query, stays) => {
    await open(pages, query)
    history.back()
    await expect.poll(openPages).toEqual(stays)
  })
})

it.each([
  [{ pay_type: 'tw', state: 'OVERRULE' }, [], 'common.fail', 'pages.personal.applyTip3', regions],
  [{ pay_type: 'tw' }, [regions], 'tips.uploadSuccess', 'pages.personal.applyTip2', regions],
  [{}, mainland, 'tips.uploadSuccess', 'pages.personal.applyTip2', first],
] as const)('applying again closes the pages of the last registration: %j', async (query, done, title, says, to) => {
  const app = await open([home, centre, ...done], query)
  await app.see(title)
  await app.see(says)
  await app.tap('pages.personal.reApplyData')
  await expect.poll(openPages).toEqual([home, centre, to])
  await app.back()
  await app.at(centre)
})
