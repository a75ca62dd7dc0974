import { describe, it } from 'vitest'
import { allMachineDev, familyOf } from '@/deployment/devices'
import type { DrinksModel } from '@/deployment/models'
import { plans } from '../../../stand-in/records/drinks'
import { testEveryControl } from '../../../tests/everyControl'

/** `inAddress`: the plan as the pages' addresses describe it. */
function planOf(model: DrinksModel) {
  const [co_dev, co_type] = [allMachineDev[model], familyOf(model)]
  return {
    inAddress: { recipe_id: 5, col_dev: co_dev, col_type: co_type },
    plans: [plans.make({ co_id: 5, co_dev, co_type, agent_id: 7 })],
  }
}

describe('a plan', () => {
  it.each<DrinksModel>([
    ...(['milkTeaI', 'milkTeaII', 'milkTeaIV', 'milkTeaV', 'milkTeaX', 'coffeeI', 'coffeeII', 'coffeeIII'] as const),
    ...(['coffeeIV', 'coffeeV', 'coffeeVI', 'coffeeVII', 'coffeeVIII', 'coffeeIX', 'coffeeX'] as const),
  ])('shows all saved settings when a drink is opened again: %s', async model => {
    const { inAddress, ...world } = planOf(model)
    const page = ['milkTeaI', 'milkTeaIV'].includes(model) ? 'colDetail' : 'coffeeColDetail'
    const firstDrink = '50005000'
    const query = new URLSearchParams({ id: firstDrink, ...inAddress } as never).toString()
    await testEveryControl(`/managementItem_20/channelDetail/${page as 'colDetail'}?${query}`, {
      ...world,
      except: [
        ...['pages.goods.changeGoods', 'pages.machine.copyTemperatureConfig', 'pages.machine.copySweetnessConfig'],
        'pages.goods.discountRate', // recalculated from the prices
      ],
    })
  })

  it.each<[DrinksModel, lane: string]>([
    ['milkTeaI', '08'],
    ['coffeeIV', '13'],
    ['coffeeVIII', '06'],
    ['coffeeVIII', '15'],
  ])('shows all saved settings when a lane is opened again: %s, %s', async (model, channel_name) => {
    const { inAddress, ...world } = planOf(model)
    const channel = JSON.stringify({ ...inAddress, channel_name, goods_id: 1, goods_title: 'Tea' })
    await testEveryControl(`/managementItem_20/channelDetail/channelDetail?channel=${encodeURIComponent(channel)}`, {
      ...world,
      except: ['pages.goods.changeGoods'],
    })
  })
})
