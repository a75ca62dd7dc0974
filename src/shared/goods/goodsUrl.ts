import { textOf } from '@/api/oddReplies'
import { baseUrl, imgUrl, taiwanUrl } from '@/deployment'

/** Each server with http and https, whichever the deployment uses. */
const servers = [imgUrl, baseUrl, taiwanUrl].flatMap(server =>
  ['https:', 'http:'].map(protocol => server.replace(/^https?:/, protocol)),
)

/** The path of a picture, as the server stores it. In plans, pictures may come with a server's address. */
export function goodsUrlFun(stored: unknown): string {
  const address = textOf(stored)
  return address.replace(servers.find(server => address.includes(server)) ?? '', '')
}
