/*
 * Answers sign-in, captcha, version and upload requests. A sign-in sends its credentials encrypted
 * in `jm`; `deciphered` turns them into fields, which are matched against `world.accounts`. A
 * match stores a new token in `world.tokens` under the account's username and returns it with the
 * account's record. Uploads go through `keepFile` and answer with what it gives back.
 */
import example from '../../deployments/example.json'
import packageJson from '../../package.json'
import { decrypt, keyOf } from '../../src/domain/cipher'
import { list, ok, refuse, type Answers } from '../answer'
import { keepFile } from '../files'

const key = keyOf(example.sessionPassPhrase)

/** Decrypts what the sign-in page has sent. */
function deciphered(jm = ''): Record<string, unknown> {
  try {
    return JSON.parse(decrypt(jm, key, key)) as Record<string, unknown>
  } catch {
    // Unreadable input ends as missing credentials and so as an ordinary refusal, not as an
    // exception in the handler.
    return {}
  }
}

/** Names the running version, so that the app offers no update. */
const versionRecord = () => ({
  data: { versionName: packageJson.version, reDownload: false, branch: 'release_v1', appName: 'tolvo.apk' },
})

export const entryAnswers: Answers = {
  '/nomall/wx/agent_login'({ fields, world }) {
    const { username, password } = deciphered(fields.jm)
    const account = world.accounts.find(one => one.record.username === username && one.password === password)
    if (!account) return refuse('账号或者密码错误')
    if (account.stopped) return refuse('This account was stopped')
    const token = crypto.randomUUID()
    // Each sign-in adds a token, so earlier tokens of the same account stay in place.
    world.tokens[token] = account.record.username
    return list({ ...account.record, token })
  },
  '/nomall/wx/captcha': () =>
    new Response('<svg xmlns="http://www.w3.org/2000/svg"/>', { headers: { 'Content-Type': 'image/svg+xml' } }),
  '/nomall/wx/get_agent_openid': () => list({ openid: 'o-demo', session_key: 's-demo' }),
  '/apk/agent/release_v1/version.json': versionRecord,
  '/nomall/wx/uploads': async ({ file, ...context }) =>
    file ? list(await keepFile(file, context)) : refuse('There is no file'),
  '/new_admin/machine/progress_upload': async ({ file, ...context }) =>
    file ? ok({ url: await keepFile(file, context) }) : refuse('There is no file'),
}
