import { imgUrl } from '@/deployment'
import { download } from './request'

// No page starts what follows
/** Writes into a record how many bytes its picture has, once that is known; a picture that can't be had changes nothing. */
export async function _saveImg(picture: { url: string; size?: number }): Promise<void> {
  const reply = await download({ https: imgUrl, url: picture.url }).catch(() => undefined)
  if (reply?.statusCode === 200) picture.size = reply.file.size
}
