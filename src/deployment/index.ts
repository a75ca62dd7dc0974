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

/** Origin of the operator platform's server. */
export const baseUrl = deployment.baseUrl || globalThis.location?.origin
/** Prefix for the picture paths that the server returns. */
export const imgUrl = deployment.imgUrl || baseUrl
/** Origin of the server with the bills of one region. */
export const taiwanUrl = regionalServer(deployment, globalThis.location?.host) || baseUrl

/** This build's version, to compare with updates. */
export const version = __VERSION__
/** The release channel of the app package. */
export const apkType = 'release_v1'
export const downloadFileUrls = [`${baseUrl}/network/CertificateAuthorization.doc`] as const
/** The platform's key for system messages. Unused at present. */
export const msgKey = {
  systemMsg: developmentMode === 2 ? 'notificationsMessage' : 'notificationsSystemMessage',
} as const
