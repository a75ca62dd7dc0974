// Plays the platform's server for development and tests. `answers/` has an entry per path, `records/` the data.
import { isRecord } from '../src/domain/records'
import { accountAnswers } from './answers/account'
import { administrationAnswers } from './answers/administration'
import { communityAnswers } from './answers/community'
import { drinkAnswers } from './answers/drinks'
import { entryAnswers } from './answers/entry'
import { goodsAnswers } from './answers/goods'
import { laneAnswers } from './answers/lanes'
import { machineAnswers } from './answers/machines'
import { marketingAnswers } from './answers/marketing'
import { memberAnswers } from './answers/members'
import { merchantAnswers } from './answers/merchant'
import { orderAnswers } from './answers/orders'
import { pickupCodeAnswers } from './answers/pickupCodes'
import { planAnswers } from './answers/plans'
import { reportAnswers } from './answers/reports'
import { shareAnswers } from './answers/shares'
import { statisticsAnswers } from './answers/statistics'
import { templateAnswers } from './answers/templates'
import { unusedAnswers } from './answers/unused'
import { isOperator, refuse, type Answers, type Context, type Reply } from './answer'
import { filesInMemory, sendFile, type FileStore } from './files'
import { drawPicture, picturePaths } from './pictures'
import { InvalidField } from './table'
import { makeWorld, type World } from './world'

const answers: Answers = {
  ...accountAnswers,
  ...administrationAnswers,
  ...communityAnswers,
  ...drinkAnswers,
  ...entryAnswers,
  ...goodsAnswers,
  ...laneAnswers,
  ...machineAnswers,
  ...marketingAnswers,
  ...memberAnswers,
  ...merchantAnswers,
  ...orderAnswers,
  ...pickupCodeAnswers,
  ...planAnswers,
  ...reportAnswers,
  ...shareAnswers,
  ...statisticsAnswers,
  ...templateAnswers,
  ...unusedAnswers,
}

/** Paths that need no token, such as those that the payment service requests. */
const open =
  /^\/(pay\/(notify|register)$|nomall\/(wx\/(agent_login|captcha|uploads)|account\/rela)|new_admin\/machine\/progress_upload|apk\/|static\/|network\/)|\.(json|pdf|docx|html)$/

/** Paths to the operator's documents, bank account and money. Refused to other accounts, whatever their permissions. */
const operatorOnly =
  /^\/(adapay\/merchant|nomall\/withdraw|new_admin\/huifu|pay\/(Malaysia|network))\/|^\/nomall\/agent\/(agent_(add|info)|(idcard|bankcard)_update|macao_agent_add|open_app|tw_info)$/

const firstPart = (path: string) => path.split('/')[1]!
const ownParts = new Set([...Object.keys(answers), ...picturePaths].map(firstPart))
/** Whether the path is the platform server's, not one of the app's own files. */
export const isServerPath = (path: string): boolean => ownParts.has(firstPart(path))

async function read(request: Request): Promise<Pick<Context, 'fields' | 'json' | 'file'>> {
  const type = request.headers.get('Content-Type') ?? ''
  const texts = (entries: Iterable<[string, unknown]>) =>
    Object.fromEntries([...entries].filter((entry): entry is [string, string] => typeof entry[1] === 'string'))
  if (request.method === 'GET') return { fields: texts(new URL(request.url).searchParams), json: {} }
  if (type.includes('json')) {
    const body: unknown = await request.json()
    const json = isRecord(body) ? body : {}
    return { json, fields: texts(Object.entries(json).map(([name, value]) => [name, String(value)])) }
  }
  const form = await request.formData()
  const file = [...form.values()].find(value => value instanceof File)
  return { fields: texts(form), json: {}, ...(file && { file }) }
}

/** Amounts are sent as texts with two decimals, as databases return them. */
const isAmount = /(price|money|size|rate|lessen|profit|tax)$/
const asTexts = (name: string, value: unknown) =>
  typeof value === 'number' && isAmount.test(name) ? value.toFixed(2) : value

/** A test's own replies aren't `isBuiltIn`: they are sent unchanged. */
const respond = (reply: Reply, isBuiltIn = true): Response => {
  if (reply instanceof Response) return reply
  if (typeof reply === 'string') return new Response(reply)
  if (!isBuiltIn) return Response.json(reply)
  return new Response(JSON.stringify(reply, asTexts), { headers: { 'Content-Type': 'application/json' } })
}

export interface StandIn {
  world: World
  handle(request: Request): Promise<Response>
}

/** The answers in `more` override the built-in ones. */
export function createStandIn(
  world: World = makeWorld(),
  more: Answers = {},
  store: FileStore = filesInMemory(),
): StandIn {
  return {
    world,
    async handle(request) {
      const { pathname: path, origin } = new URL(request.url)
      const file = world.files[path]
      if (file) return sendFile(request, { ...file, read: (first, last) => store.read(path, first, last) })
      const picture = drawPicture(path, request)
      if (picture) return picture
      const answer = more[path] ?? answers[path]
      if (!answer) return Response.json(refuse(`the stand-in does not know ${path}`), { status: 404 })
      const username = world.tokens[request.headers.get('Authorization') ?? '']
      const account = world.accounts.find(one => one.record.username === username && !one.stopped)
      if (!account && !open.test(path)) return Response.json({ status: 1003, msg: 'The token is wrong or has expired' })
      if (account && !isOperator(account) && operatorOnly.test(path) && !more[path])
        return Response.json(refuse('This is for the operator’s own account only', 403))
      const asked = await read(request).catch(() => undefined)
      if (!asked) return Response.json(refuse('the stand-in cannot read this request'), { status: 400 })
      try {
        return respond(await answer({ path, origin, ...asked, world, store, account }), !more[path])
      } catch (error) {
        if (error instanceof InvalidField) return respond(refuse(error.message))
        throw error
      }
    },
  }
}
