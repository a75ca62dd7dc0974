// The page `/answers` lists the paths that the app has requested. For each, you can choose a lost, late or refused reply.
import { refuse } from './answer'

const ways = {
  usual: 'as usual',
  nothing: 'nothing there',
  refused: 'refused',
  late: '10 s late',
  lost: 'done, but no reply',
}
type Way = keyof typeof ways
/** The chosen replies by path. The latest request is last. */
const chosen = new Map<string, Way>()

const head = `<!doctype html><meta name="viewport" content="width=device-width"><title>Answers</title>
<style>
  body { margin: 16px; font: 14px/1.5 system-ui; color: #1b2027; overflow-wrap: anywhere }
  p { margin: 20px 0 6px }
  :is(a, b) { display: inline-block; margin: 0 4px 6px 0; padding: 9px 12px; border-radius: 20px; color: inherit; background: #eceff2 }
  b { color: #fff; background: #0a5f4a }
</style>
<h1>What the app has asked</h1>`

/** Applies the choice in the page's address, and returns the page. */
export function answersPage({ searchParams }: URL): string {
  const [path, way] = [searchParams.get('path') ?? '', searchParams.get('as') ?? '']
  if (chosen.has(path) && way in ways) chosen.set(path, way as Way)
  const row = ([path, now]: [string, Way]) => {
    const links = Object.entries(ways).map(([way, name]) =>
      way === now ? `<b>${name}</b>` : `<a href="?path=${encodeURIComponent(path)}&as=${way}">${name}</a>`,
    )
    return `<p>${path.replace(/[&<]/g, letter => `&#${letter.charCodeAt(0)};`)}</p>${links.join('')}`
  }
  return head + [...chosen].reverse().map(row).join('')
}

/** Returns undefined if the reply is lost. */
export async function replyAsChosen(path: string, reply: () => Promise<Response>): Promise<Response | undefined> {
  const way = chosen.get(path) ?? 'usual'
  chosen.delete(path)
  chosen.set(path, way)
  if (way === 'nothing') return Response.json(refuse(''))
  if (way === 'refused') return Response.json(refuse('The stand-in was told to refuse this', 2))
  const usual = await reply()
  if (way === 'late') await new Promise(resolve => setTimeout(resolve, 10_000))
  return way === 'lost' ? undefined : usual
}
