import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { currency, price } from './currency'

it('a price carries the sign of the chosen currency, or that of the language', async () => {
  await openApp('profile/bank/bank', { language: 'en' })
  expect(price(3.5)).toBe('3.50')
  currency.value = { name: '港币', value: 'HK$' }
  expect(price('3.5')).toBe('HK$3.50')
})
