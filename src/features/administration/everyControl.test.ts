import { describe, expect, it } from 'vitest'
import { app, withRights } from '@kit'
import type { PageAddress, PagePath } from '@/navigation/pages'
import { writeQuery, type PageQuery } from '@/navigation/query'
import { roles, subAccounts } from '../../../stand-in/records/administration'
import { aContact } from '../../../stand-in/records/machines'
import { testEveryControl } from '../../../tests/everyControl'

/** The address of an editor with the record that its list hands over. */
const handing = (page: PageAddress, record: PageQuery) => `/${page}?${writeQuery(record)}` as PagePath

// `testEveryControl` appends "9" to texts, toggles switches, and selects other options. It moves the start of a period by
// one hour, and its end by two.
describe('saves and reloads every control of', () => {
  it('a role', async () => {
    const role = roles.make({ id: 11, title: 'Cook', rule_id: '1,2' })
    await testEveryControl(handing('managementItem_21/roleDetail/roleDetail', { role }), {
      ...withRights(1, 2, 3, 91, 92, 93, 140),
      roles: [role],
    })
    // Each right is toggled once, from the top. First, group 1 is removed with everything below it. Then each page is granted, with
    // its group and its operations, and these operations are removed one by one.
    expect(app.world.roles).toMatchObject([{ title: 'Cook9', state: 2, rule_id: '1,2,91' }])
  })

  it('an account', async () => {
    await testEveryControl('/managementItem_21/accountNumDetail/accountNumDetail?id=1', {
      roles: [11, 12].map(id => roles.make({ id, title: `Role ${id}` })),
      subAccounts: [
        subAccounts.make({ id: 1, username: 'ann', nickname: 'Ann', mobile: '136000', avatar: '/1.svg', role_id: 11 }),
      ],
    })
    expect(app.world.subAccounts).toEqual([
      {
        id: 1,
        username: 'ann',
        nickname: 'Ann9',
        mobile: '1360009',
        email: '9',
        avatar: expect.stringContaining('.png') as string,
        state: 2,
        role_id: 12,
      },
    ])
  })

  it('a contact', async () => {
    const service_item = aContact({
      customer_id: 4,
      customer_title: 'Day',
      customer_mobile: '139',
      customer_pic: '/1.svg',
      customer_qr: '/2.svg',
      customer_time: '08301800', // 08:30 to 18:00
    })
    await testEveryControl(handing('managementItem_17/serviceDetail/serviceDetail', { service_item }), {
      contacts: [service_item],
    })
    const [customer_pic, customer_qr] = Object.keys(app.world.files)
    expect(app.world.contacts).toMatchObject([
      {
        customer_title: 'Day9',
        customer_mobile: '1399',
        customer_remark: '9',
        customer_time: '09302000',
        customer_pic,
        customer_qr,
      },
    ])
  })

  it('the notification settings', async () => {
    await testEveryControl('/managementItem_14/messageSettings/messageSettings', {
      button: 'common.save',
      says: 'tips.setSuccess',
    })
    const ways = { set: 0, mess: 0, mail: 1, wx: 1 }
    const nine = { name: '9', phone: '9', email: '9' }
    const staff = { set: 1, mess: 1, mail: 1, detail: [nine, nine, nine] }
    const storekeeper = { name: 'Sam Wang9', phone: '137001370009', email: 'sam@example.com9' }
    expect(app.world.singles[7]!.operator.agent_message).toEqual({
      money: ways,
      goods: { ...ways, staff: { set: 0, mess: 0, mail: 1, detail: [storekeeper, nine, nine] } },
      bad: { ...ways, staff },
      system: { ...ways, staff },
    })
  })
})
