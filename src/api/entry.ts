import { apkType, baseUrl, developmentMode, mainAppID } from '@/deployment'
import type { SessionRecord } from '@/session/agent'
import { data, get, one, put, read, shaped } from './operation'
import { download } from './request'

/** Drops nulls. Converts fields to numbers if permissions depend on them. */
function sessionOf(came: SessionRecord): SessionRecord {
  const record = Object.fromEntries(Object.entries(came).filter(([, value]) => value !== null)) as SessionRecord
  for (const name of ['identity', 'account_level', 'show_title_set'] as const)
    if (name in record) record[name] = Number(record[name])
  if (record.rule_id === undefined) return record
  // 0 isn't the id of a right: it grants all rights to the main account, and none to others.
  const ids = String(record.rule_id).split(',').filter(Boolean).map(Number)
  return { ...record, rule_id: ids.length === 1 && !ids[0] ? 0 : ids }
}
/** `jm`: user name and password, encrypted. */
export const login = put(
  '/nomall/wx/agent_login',
  'jm',
  shaped(one<SessionRecord>(), record => (record.token ? sessionOf(record) : undefined)),
)

/** The server expects the sign-in page to load a captcha. The app doesn't show it. */
export const getCaptcha = (path: string) => download({ url: path })

export interface VersionRecord {
  versionName: string
  /** Set if the package must be downloaded in the system browser. */
  reDownload?: unknown
  branch: string
  appName: string
}
/** Describes the app package that the server offers. A static file. */
export const checkAndroidVersion = get(`/apk/agent/${apkType}/version.json`, '', {
  ...data<VersionRecord>(),
  bare: true,
})
export const packageUrl = ({ branch, appName }: VersionRecord) => `${baseUrl}/apk/agent/${branch}/${appName}`

// Unused from here on
const openid = read('/nomall/wx/get_agent_openid', 'code appid? style?', one<{ openid: string; session_key: string }>())
/** Exchanges a mini-program's login code for an `openid`. Sends `appid` only in `developmentMode` 1, and never the main app's. */
export const getOpenid = ({ code, appid, style }: { code: string; appid?: string; style?: number }) =>
  openid({ code, appid: developmentMode === 1 && appid !== mainAppID ? appid : undefined, style })
