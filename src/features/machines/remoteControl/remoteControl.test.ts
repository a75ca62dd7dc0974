import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { machineFamilies } from '@/domain/machineFamilies'
import { remoteEntries } from './commands'

const path = '/nomall/machine/machine_remote_control'
const page = 'managementItem_2/remoteControl/remoteControl'
const open = (machine_type: number, setup?: Setup) =>
  openApp(`/${page}?machine_code=860921043&&machine_id=5&&machine_type=${machine_type}&&machine_dev=6`, setup)

describe('offers the commands', () => {
  it.each([
    ['a vending machine', 1, ['重启APP', '重启系统', '远程出货', '暂停使用']],
    ['a milk-tea machine', 5, ['重启APP', '重启系统', '暂停使用']],
    ["a children's car", 9, ['暂停使用']],
  ])('for %s', async (_, family, entries) => {
    const app = await open(family)
    expect(app.rows().filter(app.canTap)).toEqual(entries)
  })
})

it('offers remote dispensing for all families except those that mix drinks, weigh, or cook noodles and rice', () => {
  const { milkTeaType, coffeeType, diyMilkTeaType, yogurtType, cottonCandyType } = machineFamilies
  const { weightType, riceType, noodleType, shareCarType } = machineFamilies
  const others = Object.values(machineFamilies).filter(
    family => !remoteEntries(family).some(({ name }) => name === 'machine.remoteShipment'),
  )
  expect(new Set(others)).toEqual(
    new Set([
      ...[milkTeaType, coffeeType, diyMilkTeaType, yogurtType, cottonCandyType],
      ...[weightType, riceType, noodleType, shareCarType],
    ]),
  )
})

it.each([
  ['machine.restartApp', '1'],
  ['machine.restartSystem', '2'],
  ['machine.pauseUse', '8'],
] as const)('sends "%s" as command %s', async (name, type) => {
  const app = await open(1)
  await app.tap(name)
  await app.tap('common.confirm')
  expect(app.sent(path)).toMatchObject({ code: '860921043', channel_name: '', type })
})

it.each([
  ["the server's message", { state: 0, msg: 'The machine is offline' }, 'The machine is offline'],
  [
    'the command as sent if there is none, since the server may forward it anyway',
    { state: 0 },
    '下发重启系统指令成功',
  ],
])('reports after a refusal %s', async (_, reply, says) => {
  const app = await open(1, { replies: { [path]: () => reply } })
  await app.tap('machine.restartSystem')
  await app.see('是否要重启系统')
  await app.tap('common.confirm')
  await app.see(says)
  expect(app.sent(path)).toMatchObject({ code: '860921043', channel_name: '', type: '2' })
})

it('keeps the question about a second command open when the first reply arrives, and names the machine in messages on other pages', async () => {
  const app = await open(1)
  const first = app.hold(path)
  await app.tap('machine.restartApp')
  await app.tap('common.confirm')
  await expect.poll(() => app.requests(path)).toHaveLength(1)
  const second = app.hold(path)
  await app.tap('machine.restartSystem')
  await app.see('是否要重启系统')
  first.reply()
  await app.see('下发重启APP指令成功')
  await app.tap('common.confirm') // the toast has left the question open
  await expect.poll(() => app.requests(path)).toHaveLength(2)
  await app.back()
  second.reply()
  await app.see('860921043：下发重启系统指令成功')
})

it.each([
  ['the session has ended', () => ({ status: 1003 }), 'token有误或已过期', 'pages/login/login'],
  ['no reply comes', () => Promise.reject(new TypeError('lost')), 'own.remoteControl.unknown', page],
] as const)('reports no success if %s', async (_, reply, says, leadsTo) => {
  const app = await open(1, { replies: { [path]: reply } })
  await app.tap('machine.restartSystem')
  await app.tap('common.confirm')
  await app.see(says)
  expect(app.shows('pages.machine.remoteSuccess')).toBe(false)
  await app.at(leadsTo)
})

it("sends nothing if the user cancels a command, or opens the machine's dispensing page", async () => {
  const app = await open(1)
  await app.tap('machine.pauseUse')
  await app.tap('common.cancel')
  await app.tap('machine.remoteShipment')
  await app.at('managementItem_5/machineChannel/remoteShipment')
  expect(app.query()).toEqual({ machine_code: '860921043', machine_id: '5', machine_type: '1', machine_dev: '6' })
  expect(app.requests(path)).toEqual([])
})
