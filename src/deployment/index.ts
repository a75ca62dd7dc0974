import { regionalServer, type Deployment } from './settings'

declare const __DEPLOYMENT__: Deployment
declare const __VERSION__: string

const deployment = __DEPLOYMENT__

export const {
  developmentMode,
  sessionPassPhrase,
  agentOpenid,
  templateAccessCode,
  defaultReplenishPassword,
  unionAppID,
  mainAppID,
  mapTiles,
} = deployment

/** Origin of the operator platform's server: every request, the app's packages and the menu pictures. */
export const baseUrl = deployment.baseUrl || globalThis.location?.origin
/** A picture path that the server gave is shown at `imgUrl` followed by the path. */
export const imgUrl = deployment.imgUrl || baseUrl
/** Origin of the server that holds the bills of one region. */
export const taiwanUrl = regionalServer(deployment, globalThis.location?.host) || baseUrl

/** The version name of this build, as an update compares it. */
export const version = __VERSION__
/** The channel whose version record names the current app package. */
export const apkType = 'release_v1'
export const downloadFileUrls = [`${baseUrl}/network/CertificateAuthorization.doc`] as const
/** The key of the message page's tab that lists system messages. */
export const msgKey = {
  systemMsg: developmentMode === 2 ? 'notificationsMessage' : 'notificationsSystemMessage',
} as const
