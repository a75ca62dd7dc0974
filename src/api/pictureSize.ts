import { imgUrl } from '@/deployment'
import { download } from './request'

/** Adds the size in bytes to a picture's record, unless the picture fails to load. Unused at present. */
export async function _saveImg(picture: { url: string; size?: number }): Promise<void> {
  const reply = await download({ https: imgUrl, url: picture.url }).catch(() => undefined)
  if (reply?.statusCode === 200) picture.size = reply.file.size
}
