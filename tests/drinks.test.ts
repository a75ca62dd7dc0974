// Follows a drink from a plan to a machine, across the pages of several features.
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { amountsIn } from './amounts'

// The test enters 3 for `lane` in the recipe, stored as `stored`, and 2 for the sweetness `more`, stored as `sweet`.

it.each([
  {
    drink: 'a milk tea',
    editor: 'colDetail',
    onMachine: 'mikeTeaChannel',
    plan: 27,
    family: 5,
    model: 475,
    machine: 118,
    lane: '08',
    stored: '30',
    more: '多糖',
    sweet: { ' type_set 1 time': '20', ' temp 1 08 time': '20' },
  },
  {
    drink: 'a coffee',
    editor: 'coffeeColDetail',
    onMachine: 'coffeeChannel',
    plan: 28,
    family: 8,
    model: 2194,
    machine: 364,
    lane: '10',
    stored: '3',
    more: '多糖(大杯)',
    sweet: { ' type_set 1 time': '2' },
  },
])('creates $drink in a plan, copies it to a machine, sweetens it there and moves it to the top', async journey => {
  const { editor, onMachine, plan, family, model, machine, lane, stored, more, sweet } = journey
  // The cast gives the template a single literal page name, so that the address can match the
  // typed page paths.
  const app = await openApp(
    `/managementItem_20/channelDetail/${editor as 'colDetail'}?recipe_id=${plan}&col_dev=${model}&col_type=${family}`,
  )
  await app.tap('pages.goods.changeGoods')
  await app.at('managementItem_5/changeGoods/changeGoods')
  await app.tap('Lemon tea')
  await app.tap('common.confirm')
  await app.see('Lemon tea')
  await app.tap(family === 5 ? 'pages.machine.recipeSet' : 'pages.machine.clodDrink')
  // The input is labelled with the lane number and the title of its goods, so the title has to
  // come from the plan's own data.
  const { goods_title } = app.world.planContents[plan]!.lanes.find(one => one.channel_name === lane)!
  await app.fill(`${lane} ${String(goods_title)}`, '3')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')

  const plans = app.world.planContents[plan]!
  plans.drinks = plans.drinks.slice(-3) // with few drinks, few taps move the new one to the top
  // Empties the machine, so that the lookup by title below can find only the pasted drink.
  app.world.drinks[machine] = []
  // The copied drinks travel as JSON in the address. Its quotes and braces must be encoded to
  // survive there.
  const copy = JSON.stringify({ type: family, machine_dev: model, machine_id: 0, col_id: plan })
  await app.relaunch(`/managementItem_2/machineList/mikeTeaMachine?copy_msg=${encodeURIComponent(copy)}`)
  const { machine_title, machine_code } = app.world.machines.find(one => one.machine_id === machine)!
  await app.tap(machine_title)
  await app.tap('common.confirm')
  // The question includes the number of chosen machines, so this also checks that exactly one is
  // selected.
  await app.see('是否粘贴至选中的1台设备？')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  // Looks the drink up anew on each call, so later checks see what is stored by then.
  const made = () => app.world.drinks[machine]!.find(one => one.collocation_title === 'Lemon tea')!
  // For the milk tea, the 3 typed for lane 08 must give exactly `{ ' 08 time': '30' }`. An amount
  // for another lane would fail.
  expect(amountsIn(made().formula)).toEqual({ [` ${lane} time`]: stored })

  const query = `machine_code=${machine_code}&machine_id=${machine}&machine_type=${family}&machine_dev=${model}`
  const drinks: PagePath = `managementItem_5/machineChannel/${onMachine as 'coffeeChannel'}`
  await app.relaunch(`/${drinks}?${query}`)
  await app.tap('operate.recipeList')
  await app.tap('Lemon tea')
  await app.tap('pages.machine.editCollocation')
  await app.see('common.confirm')
  await app.tap('pages.machine.sweetSet')
  await app.fill(more, '2')
  await app.press('Tab')
  if (family === 5) await app.fill(`${more} ${lane} ${String(goods_title)}`, '2') // in return, the drink gets 2 less from this lane
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  // Unlike the check of the formula, this one tolerates further amounts.
  expect(amountsIn(made().sweet)).toMatchObject(sweet)

  await app.at(drinks)
  await app.tap('common.sort')
  const first = () => app.rows()[0]
  // Each tap moves the drink up one place: from index 2 it takes two taps, from index 0 none.
  for (let place = app.world.drinks[machine]!.indexOf(made()); place > 0; place--) await app.tap('上移Lemon tea')
  expect(first()).toContain('Lemon tea')
  await app.tap('common.save')
  await app.see('common.batchOperation')
  // `toBe` compares identity and `made()` runs once, before the polling: sorting must keep the
  // same record object, not replace it with a copy.
  await expect.poll(() => app.world.drinks[machine]![0]).toBe(made())
  await expect.poll(first).toContain('Lemon tea')
})
