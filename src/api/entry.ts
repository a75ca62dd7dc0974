import { apkType, baseUrl, developmentMode, mainAppID } from '@/deployment'
import type { SessionRecord } from '@/session/agent'
import { data, get, one, put, read, shaped } from './operation'
import { download } from './request'

/** Who somebody is decides what he sees: numbers may come as texts, and null where there is none. */
function sessionOf(came: SessionRecord): SessionRecord {
  const record = Object.fromEntries(Object.entries(came).filter(([, value]) => value !== null)) as SessionRecord
  for (const name of ['identity', 'account_level', 'show_title_set'] as const)
    if (name in record) record[name] = Number(record[name])
  if (record.rule_id === undefined) return record
  const ids = String(record.rule_id).split(',').filter(Boolean).map(Number)
  return { ...record, rule_id: ids.length === 1 && !ids[0] ? 0 : ids }
}
/** `jm` is the enciphered sign-in payload. */
export const login = put(
  '/nomall/wx/agent_login',
  'jm',
  shaped(one<SessionRecord>(), record => (record.token ? sessionOf(record) : undefined)),
)

/** A captcha picture; the query text behind the path asks for another one. */
export const getCaptcha = (path: string) => download({ url: path })

export interface VersionRecord {
  versionName: string
  /** The new version is to be fetched through the system browser. */
  reDownload?: unknown
  branch: string
  appName: string
}
/** Which app package is current; a file, without the envelope. */
export const checkAndroidVersion = get(`/apk/agent/${apkType}/version.json`, '', {
  ...data<VersionRecord>(),
  bare: true,
})
/** Where the package of a version record lies. */
export const packageUrl = ({ branch, appName }: VersionRecord) => `${baseUrl}/apk/agent/${branch}/${appName}`

// No page starts what follows
const openid = read('/nomall/wx/get_agent_openid', 'code appid? style?', one<{ openid: string; session_key: string }>())
/** Exchanges a mini-program's login code. `appid` names the running mini-program, which only deployment 1 tells apart. */
export const getOpenid = ({ code, appid, style }: { code: string; appid?: string; style?: number }) =>
  openid({ code, appid: developmentMode === 1 && appid !== mainAppID ? appid : undefined, style })
