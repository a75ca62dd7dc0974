import { textOf } from '@/api/oddReplies'
import { baseUrl, imgUrl, taiwanUrl } from '@/deployment'

/** With and without TLS, however the deployment writes them. */
const servers = [imgUrl, baseUrl, taiwanUrl].flatMap(server =>
  ['https:', 'http:'].map(protocol => server.replace(/^https?:/, protocol)),
)

/** The path of a picture as the server stores it; pictures of the cloud library come with the address of a server. */
export function goodsUrlFun(stored: unknown): string {
  const address = textOf(stored)
  return address.replace(servers.find(server => address.includes(server)) ?? '', '')
}
