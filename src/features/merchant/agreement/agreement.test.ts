/*
 * Opens the agreement with English as the app's language and expects the Chinese clauses, with 64
 * numbers across its sections.
 */
import { expect, it } from 'vitest'
import { openApp } from '@kit'

it('shows all clauses of the agreement, untranslated', async () => {
  const app = await openApp('profile/agreement/agreement', { language: 'en' })
  await app.see('3.5 商户应妥善保管账号和密码。凡使用商户密码进行的操作，均视为商户本人的操作。')
  await app.see('11.3 商户确认已经阅读并理解本协议的全部内容。')
  expect(document.querySelector('.page:not(.under) article')!.querySelectorAll('section .num')).toHaveLength(64)
})
