/*
 * Checks how system messages of several types are shown and copied, with details given as JSON or
 * as plain text. Each case gives a record, the lines that must appear and the exact text to copy.
 * The copying is refused once and then allowed, so both outcomes are covered.
 */
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { t } from '@/language'
import { reminders } from '../../../../stand-in/records/administration'

/**
 * `constructor` is a name that plain objects inherit, so a careless lookup of its label would find
 * a function instead of nothing. The empty `apply_wx` is left out on the page, but kept in the
 * copied text.
 */
const joinRequest = {
  apply_name: 'Li',
  apply_phone: '137',
  apply_wx: '',
  community_address: 'Dock 5',
  introducer_name: 'Wu',
  introducer_phone: '138',
  constructor: '9:00',
}

it.each([
  [
    'a request to join, with a field that has no label',
    { type: 1, title: 'Managers', detail: JSON.stringify(joinRequest) },
    ['pages.message.requestToJoin', 'Managers', '申请人姓名： Li 申请人电话： 137', '介绍人姓名： Wu 介绍人电话： 138'],
    '申请人姓名：Li\n申请人电话：137\n申请人微信：\n社区地址：Dock 5\n介绍人姓名：Wu\n介绍人电话：138\nconstructor：9:00\n',
  ],
  [
    'a request to join in plain text',
    { type: 1, name: 'Li', content: '137', detail: '88' },
    ['pages.message.shareJoin', '申请人姓名： Li', '申请人电话： 137', '加盟地址： 88'],
    '申请人姓名：Li\n申请人电话：137\n加盟地址：88',
  ],
  [
    'a recommendation',
    { type: 2, title: 'New', detail: '{"recommend_name":"Wu","goods_detail":"Tea"}' },
    ['pages.message.recommendedGoodProducts', 'New', '推荐人姓名： Wu', '商品详情： Tea'],
    '推荐人姓名：Wu\n商品详情：Tea\n',
  ],
  ['a recommendation in plain text', { type: 2, title: 'New', detail: 'Tea' }, ['商品详情： Tea'], '商品详情：Tea'],
  [
    'an upgrade',
    { type: 4, name: 'Update', content: 'Tonight' },
    ['pages.message.firmwareVersionUpgrade', 'pages.message.systemPush', '主题： Update', '内容： Tonight'],
    '主题：Update\n内容：Tonight',
  ],
])('shows and copies %s', async (_, given, shown, text) => {
  let copied: string | undefined
  // While this is false, the copy function below answers false and leaves `copied` unset.
  let isAllowed = false
  const app = await openApp('managementItem_14/messageReminder/messageReminder', {
    reminders: [reminders.make({ kind: 4, time: '2026-01-02', ...given })],
    phone: { copy: async copying => isAllowed && Boolean((copied = copying)) },
  })
  await app.tap('pages.message.systemMsg')
  await app.tap('2026-01-02')
  for (const line of shown) await app.see(line)
  // Matters for the first case, whose `apply_wx` is empty: its label must not appear without a
  // value.
  expect(app.shows(t('pages.message.applyWechat'))).toBe(false)
  await app.tap('pages.message.oneClickCopyInfo')
  await app.see('tips.operateError')
  isAllowed = true
  await app.tap('pages.message.oneClickCopyInfo')
  await app.see('tips.copySuccess')
  // Compares the whole text, including the line break at the end, which differs between the cases.
  expect(copied).toBe(text)
})
