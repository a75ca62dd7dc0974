// A new operator has no records yet. The server may express that in several forms.
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { textOfEmptyPage } from '../fits/everyPage'

describe.each([null, '', [], {}, { list: null }, { list: '' }, { list: [] }, { list: {} }])(
  'a new operator who gets %j',
  nothing => {
    const none = () => ({ state: 1, msg: '', data: nothing })
    it.each<[what: string, address: PagePath, path: string, as?: string]>([
      [
        'can register with the second payment provider',
        'profile/dataFillIn/huifuData',
        '/new_admin/huifu/find',
        'newcomer',
      ],
      [
        'can register with the payment aggregator',
        'profile/dataFillIn/lusvekData',
        '/adapay/merchant/getLicence',
        'newcomer',
      ],
      [
        'can register for payments on the mainland',
        'profile/dataFillIn/dataFillIn',
        '/nomall/agent/agent_info',
        'newcomer',
      ],
      ['can set the rewards of referrals', 'managementItem_7/promotion/set', '/new_admin/config/list'],
      [
        'can add pictures of an installation',
        '/managementItem_5/machineFollow/follow?machine_code=860921043',
        '/new_admin/machine/progress_list',
      ],
      [
        'can open the sales statistics',
        'managementItem_1/revenueStatistics/revenueStatistics',
        '/new_admin/order/total',
      ],
    ])('%s', async (_, address, path, as) => {
      const app = await openApp(address, { as, replies: { [path]: none } })
      expect(app.requests(path)).not.toEqual([])
      expect([textOfEmptyPage(), app.shows('tips.loadFail')]).toEqual([undefined, false])
    })
    it.each<[sees: string, address: PagePath, path: string]>([
      ['no machine to renew', 'profile/serviceRenewal/serviceRenewal', '/nomall/cardc/machine_time'],
      ['nobody on the blacklist', 'managementItem_7/blackList/blackList', '/nomall/agent/blacklist'],
      ['no abnormal order', 'managementItem_15/abnormalOrders/abnormalOrders', '/freshmall/Userorder/noPayOrder'],
      ['no payout', 'profile/myWallet/withdrawalRecord', '/nomall/withdraw/withdrawRecode'],
    ])('sees %s', async (_, address, path) => {
      const app = await openApp(address, { replies: { [path]: none } })
      expect(app.requests(path)).not.toEqual([])
      await app.see('tips.noData')
      expect(app.shows('tips.loadFail')).toBe(false)
    })
    it('is led from the wallet to the registration for payments', async () => {
      const records = ['/new_admin/huifu/find', '/adapay/merchant/getLicence']
      const app = await openApp('profile/profile/profile', {
        as: 'newcomer',
        replies: Object.fromEntries(records.map(path => [path, none])),
      })
      await app.tap('pages.personal.myWallet')
      await app.at('profile/areaSelect/areaSelect')
    })
  },
)
