import { expect, it, vi } from 'vitest'
import { openApp } from '@kit'

const page = 'profile/areaSelect/areaSelect'
const balance = '/nomall/withdraw/getBalance'

it('opens the help, and the form of each region, and reloads the balance on return', async () => {
  const openLink = vi.fn(() => Promise.resolve(true))
  const app = await openApp(page, { as: 'newcomer', phone: { openLink } })
  await app.tap('pages.personal.registerProcess')
  expect(openLink).toHaveBeenCalledWith(expect.stringMatching(/\/tolvoImg\/pdf\/Adapay\.pdf$/))
  const places = [
    ['chineseJuhe', 'lusvekData', {}],
    ['chineseShanghai', 'aomenTwData', { area: 'Shanghai' }],
    ['chineseMacao', 'aomenTwData', { area: 'Aomen' }],
    ['chineseTaiwan', 'aomenTwData', { area: 'Tw' }],
    ['malaysia', 'MalaysiaData', {}],
    ['thailand', 'aomenTwData', { area: 'Taiguo' }],
  ] as const
  for (const [region, form, query] of places) {
    await app.tap(`pages.personal.${region}`)
    await app.at(`profile/dataFillIn/${form}`)
    expect(app.query()).toEqual(query)
    await app.back()
  }
  expect(app.requests(balance)).toHaveLength(1 + places.length)
})

it("shows a clerk the regions, but not the operator's money", async () => {
  const app = await openApp(page, { as: 'clerk' })
  await app.see('pages.personal.thailand')
  expect([app.shows('pages.personal.confirmWithdraw'), app.requests(balance)]).toEqual([false, []])
})
