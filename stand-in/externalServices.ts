// Plays the payment service and the mini-program that the app opens.
import example from '../deployments/example.json'
import type { MiniProgram, Phone } from '../src/platform/phone'

const style = `
  margin: auto; padding: 20px; width: min(320px, 90vw); border: 0; border-radius: 16px;
  font: 16px/1.4 system-ui; color: #fff; background: #2b3440; display: grid; gap: 12px`
const buttonStyle = 'padding: 12px; border-radius: 10px; text-align: center; color: #1b2027; background: #fff'

const choose = <Way>(what: string, ways: Record<string, Way>): Promise<Way> =>
  new Promise(resolve => {
    const dialog = document.createElement('dialog')
    dialog.style.cssText = style
    dialog.append(what)
    for (const [name, way] of Object.entries(ways)) {
      const button = Object.assign(document.createElement('button'), { textContent: name })
      button.style.cssText = buttonStyle
      button.addEventListener('click', () => {
        dialog.remove()
        resolve(way)
      })
      dialog.append(button)
    }
    dialog.addEventListener('cancel', event => event.preventDefault())
    document.body.append(dialog)
    dialog.showModal()
  })

/** With the outcome `unknown`, the server learns of the payment, but the app doesn't. */
export const pay: NonNullable<Phone['pay']> = async request => {
  const outcome = await choose('The payment service, as the example plays it', {
    Pay: 'paid',
    Cancel: 'cancelled',
    'Pay, and come back without an outcome': 'unknown',
  } as const)
  const order = new URLSearchParams({ package: request.package })
  if (outcome !== 'cancelled') await fetch('/pay/notify', { method: 'POST', body: order })
  return outcome
}

export const visit = ({ appId }: MiniProgram): Promise<Record<string, unknown>> =>
  choose(`The consumer mini-program "${appId}", as the example plays it`, {
    'Sign in and hand back the account': {
      openid: `o-${appId}`,
      name: 'Alex',
      avatar: '/pictures/members/1.svg',
      style: example.unionAppID.indexOf(appId) + 1, // 1 weighing cabinets, 2 children's cars
    },
    'Come back without an account': {},
  })
