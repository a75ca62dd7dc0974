import { baseUrl, imgUrl, taiwanUrl } from '@/deployment'

const servers = [imgUrl, baseUrl, taiwanUrl].flatMap(server => [server, server.replace(/^https:/, 'http:')])

/** The path of a picture as the server stores it; pictures of the cloud library come with the address of a server. */
export const goodsUrlFun = (address: string): string =>
  address.replace(servers.find(server => address.includes(server)) ?? '', '')
