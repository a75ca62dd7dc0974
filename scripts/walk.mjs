// Walks through the built app in Firefox and in WebKit, Safari's engine.
import { setTimeout as wait } from 'node:timers/promises'
import { installPackages } from './install.mjs'
import { serveApp } from './serve.mjs'
import { browsers } from './webDriver.mjs'

/** Runs in the page. Finds the innermost uncovered element with exactly this text, value or label, preferably in a control. */
function find(text) {
  const named = element =>
    [element.innerText, element.value, element.placeholder, element.getAttribute('aria-label')].some(
      name => typeof name === 'string' && name.replaceAll('\u00ad', '').trim() === text, // soft hyphens
    )
  const open = element => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  }
  const found = [...document.querySelectorAll('body *')].filter(
    element => named(element) && ![...element.querySelectorAll('*')].some(named) && open(element),
  )
  return found.find(element => element.closest('button, label, input, textarea, [role]')) ?? found[0]
}
/** Runs in the page. Whether an element stands still. While it moves, a tap could miss it. */
async function isStill(element) {
  const place = () => JSON.stringify(element.getBoundingClientRect())
  const before = place()
  await new Promise(resolve => setTimeout(resolve, 50))
  return place() === before
}
/** The key under which WebDriver returns an element's id. */
const elementKey = 'element-6066-11e4-a52e-4f735466cecf'

function user(send) {
  const look = (script, ...args) => send('ExecuteScript', { script, args })
  /** Repeats `step` until it succeeds, for at most 20 s. */
  const until = async (what, step) => {
    let fault = 'timed out'
    for (const end = Date.now() + 20_000; Date.now() < end; await wait(100)) {
      const done = await step().catch(error => void (fault = error.message))
      if (done) return
    }
    throw new Error(
      `${what}: ${fault}\nOn the screen: ${await look('return location.hash + " " + document.body.innerText')}`,
    )
  }
  const found = text => look(`return (${find})(arguments[0])`, text)
  const touch = async (text, command, fields) => {
    const element = await found(text)
    if (!element || !(await look(`return (${isStill})(arguments[0])`, element))) return false
    await send(command, { id: element[elementKey], ...fields })
    return true
  }
  return {
    open: url => send('Navigate', { url }),
    reload: () => send('Refresh'),
    back: () => send('Back'),
    tap: text => until(`tap "${text}"`, () => touch(text, 'ElementClick')),
    type: (field, text) => until(`type into "${field}"`, () => touch(field, 'ElementSendKeys', { text })),
    see: text => until(`see "${text}"`, () => found(text)),
    miss: text => until(`wait until "${text}" has gone`, async () => !(await found(text))),
  }
}

async function walk({ open, reload, back, tap, type, see, miss }, address) {
  await open(address)
  await type('Account', 'demo')
  await type('Password', 'secret1')
  await tap('Sign in')

  await tap('Equipment list')
  await see('Online')
  await tap('Filter')
  await tap('Equipment status')
  await tap('Offline')
  await tap('Confirm')
  await miss('Cancel') // the wheel has closed
  await tap('Confirm')
  await see('Online 0/total 12')
  await miss('Online') // the old rows have gone

  await tap('Settings')
  await tap('Edit information')
  // Appends to the field that has this value.
  await type('Hospital lobby', ' east')
  await tap('Confirm')
  await miss('Confirm') // the form has closed
  await see('Hospital lobby east')
  await see('Equipment list')

  await back()
  await see('Order list')
  await reload()
  await see('Order list')
}

async function tryOut(start) {
  const browser = await start()
  const app = await serveApp()
  try {
    await browser.send('SetWindowRect', { width: 390, height: 1000 })
    await walk(user(browser.send), app.address)
  } finally {
    await browser.close()
    app.stop()
  }
}

installPackages()
for (const [name, start] of Object.entries(browsers)) {
  const fault = await tryOut(start).then(
    () => undefined,
    error => error.message,
  )
  console.log(`${name}: ${fault ?? 'the walk passed'}`)
  if (fault) process.exitCode = 1
}
