import { textOf } from '@/api/oddReplies'
import { baseUrl, imgUrl, taiwanUrl } from '@/deployment'

/** Each server, with http and with https. */
const servers = [imgUrl, baseUrl, taiwanUrl].flatMap(server =>
  ['https:', 'http:'].map(protocol => server.replace(/^https?:/, protocol)),
)

/** Removes the server from a picture's address. Plans may store whole addresses instead of paths. */
export function goodsUrlFun(stored: unknown): string {
  const address = textOf(stored)
  return address.replace(servers.find(server => address.includes(server)) ?? '', '')
}
