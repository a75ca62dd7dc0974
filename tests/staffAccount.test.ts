/*
 * Creates a role with three rights and an account that has this role, then signs in with that
 * account and checks what the home page, the lists and the menus of a record offer. Afterwards the
 * first account signs in again and takes one part away from the role, and the next sign-in of the
 * sub-account must show a shorter home page. The whole test shares one app and one world, so each
 * part builds on the records made before it.
 */
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { inLanguage } from './screen'

const roles = 'managementItem_21/role/role'
const accounts = 'managementItem_21/accountNum/accountNum'

it('shows a sub-account only what its role allows, also after the role has changed', async () => {
  const app = await openApp(roles, { phone: { pickPicture: async () => new File(['x'], 'a.png') } })
  // Home comes first, because the button for changing accounts is looked for there, whatever page
  // the previous part ended on.
  const signIn = async (username: string, password: string) => {
    await app.relaunch('pages/index/index')
    await app.tap('pages.login.changeAccount')
    await app.fill('pages.login.pleaseFillInAccount', username)
    await app.fill('pages.login.pleaseFillInPassword', password)
    await app.tap('pages.login.signIn')
    await app.at('pages/index/index')
  }

  await app.tap('operate.roleAdd')
  await app.fill('pages.system.roleName', 'Helper')
  for (const right of ['operate.editInfo', 'operate.groupAdd', 'operate.productEdit']) await app.tap(right)
  await app.tap('common.confirm')
  await app.at(roles)

  await app.relaunch(accounts)
  await app.tap('pages.system.addNewAccount')
  await app.fill('pages.system.loginAccount', 'helper')
  await app.fill('pages.system.accountNickname', 'Helper Ben')
  await app.fill('pages.market.phoneNumber', '13600136001')
  await app.fill('pages.login.password', 'helping')
  await app.tap('pages.personal.accountAvatar')
  await app.tap('pages.advertisement.selectFromAlbum')
  await app.tap('pages.admin.role')
  await app.tap('Helper')
  // The first confirmation closes the choice of the role, the second saves the account.
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.at(accounts)
  await app.see('Helper Ben 已启用 helper · Helper 13600136001')

  await signIn('helper', 'helping')
  const machines = ['menu.equipmentList', 'pages.machine.bindMachine', 'menu.goodsStock'].map(inLanguage)
  // The whole list is compared in its order, so an entry too many fails just like a missing one.
  expect(app.rows()).toEqual([...machines, ...['menu.equipmentGrouping', 'menu.myProductLibrary'].map(inLanguage)])

  const [machine, group, goods] = [app.world.machines[0]!, app.world.groups[0]!, app.world.goods[0]!]
  await app.tap('menu.equipmentGrouping')
  await app.see(group.group_title)
  expect([group.group_title, 'operate.groupAdd'].map(app.canTap)).toEqual([false, true])
  await app.back()
  await app.tap('menu.equipmentList')
  await app.tap(machine.machine_title)
  await app.see('operate.editInfo')
  // `filter` keeps the texts that do show, so a failure names them.
  expect(['operate.remoteControl', 'pages.login.changePassword', 'operate.channelList'].filter(app.shows)).toEqual([])
  await app.tap('common.cancel')
  await app.back()
  await app.tap('menu.myProductLibrary')
  await app.tap(goods.master_title)
  await app.see('common.edit')
  expect(['common.delete', 'pages.goods.addNewProduct'].filter(app.shows)).toEqual([])
  await app.tap('common.cancel')

  await signIn('demo', 'secret1')
  await app.relaunch(roles)
  await app.tap('Helper')
  await app.tap('common.edit')
  // The entry is selected already, so this tap clears it.
  await app.tap('menu.equipmentGrouping')
  await app.tap('common.confirm')
  await app.at(roles)
  await signIn('helper', 'helping')
  expect(app.rows()).toEqual([...machines, inLanguage('menu.myProductLibrary')])
})
