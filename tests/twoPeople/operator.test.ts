// Two users edit each of these records at once. The type `TwoPeople` explains the options.
import { withRights } from '@kit'
import { roles, subAccounts } from '../../stand-in/records/administration'
import { aContact } from '../../stand-in/records/machines'
import { testConcurrentEdits } from './concurrentEdits'

const [front, back] = ['/pictures/papers/front.svg', '/pictures/papers/back.svg'] as const

testConcurrentEdits({
  'a role': {
    isDeletable: true,
    page: '/managementItem_21/roleDetail/roleDetail?role={"id":11}',
    ...withRights(1, 2, 3, 91, 92, 93, 140),
    roles: [roles.make({ id: 11, title: 'Cook', rule_id: '1,2' })],
  },
  'an account': {
    isDeletable: true,
    page: '/managementItem_21/accountNumDetail/accountNumDetail?id=1',
    roles: [11, 12].map(id => roles.make({ id, title: `Role ${id}` })),
    subAccounts: [subAccounts.make({ id: 1, nickname: 'Ann', mobile: '136000', avatar: front, role_id: 11 })],
  },
  'a contact': {
    page: '/managementItem_17/serviceDetail/serviceDetail?service_item={"customer_id":4}',
    isDeletable: true,
    contacts: [
      aContact({
        customer_id: 4,
        customer_title: 'Day',
        customer_mobile: '139',
        customer_pic: front,
        customer_qr: back,
      }),
    ],
  },
  'the recipients of notifications': {
    page: '/managementItem_14/messageSettings/messageSettings',
    except: [
      /手机号码/, // if name and number both change, the app takes it for a different person
      /(姓名|邮箱) [2-9]/, // the first person stands for all
      /推送 [4-9]/, // the first switches stand for all
    ],
    button: 'common.save',
    says: 'tips.setSuccess',
    stays: true,
  },
  'the licences': { page: '/profile/license/changeLicense', says: 'tips.changeSuccess' },
  'the limit of automatic refunds': {
    page: '/managementItem_15/refundSetting/refundSetting',
    refundLimit: 50,
    says: 'tips.setSuccess',
    stays: true,
    together: [/退款/],
  },
})
