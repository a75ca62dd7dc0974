// Draws the pictures that the server sends, such as menu icons and goods.
import { __iconData as apple } from '@lucide/vue/dist/esm/icons/apple.mjs'
import { __iconData as badgePercent } from '@lucide/vue/dist/esm/icons/badge-percent.mjs'
import { __iconData as bell } from '@lucide/vue/dist/esm/icons/bell.mjs'
import { __iconData as boxes } from '@lucide/vue/dist/esm/icons/boxes.mjs'
import { __iconData as calendarClock } from '@lucide/vue/dist/esm/icons/calendar-clock.mjs'
import { __iconData as candy } from '@lucide/vue/dist/esm/icons/candy.mjs'
import { __iconData as chartBar } from '@lucide/vue/dist/esm/icons/chart-column.mjs'
import { __iconData as chartLine } from '@lucide/vue/dist/esm/icons/chart-line.mjs'
import { __iconData as cloud } from '@lucide/vue/dist/esm/icons/cloud.mjs'
import { __iconData as coffee } from '@lucide/vue/dist/esm/icons/coffee.mjs'
import { __iconData as cookie } from '@lucide/vue/dist/esm/icons/cookie.mjs'
import { __iconData as cupSoda } from '@lucide/vue/dist/esm/icons/cup-soda.mjs'
import { __iconData as headset } from '@lucide/vue/dist/esm/icons/headset.mjs'
import { __iconData as iceCreamCone } from '@lucide/vue/dist/esm/icons/ice-cream-cone.mjs'
import { __iconData as image } from '@lucide/vue/dist/esm/icons/image.mjs'
import { __iconData as layers } from '@lucide/vue/dist/esm/icons/layers.mjs'
import { __iconData as layoutGrid } from '@lucide/vue/dist/esm/icons/layout-grid.mjs'
import { __iconData as megaphone } from '@lucide/vue/dist/esm/icons/megaphone.mjs'
import { __iconData as milk } from '@lucide/vue/dist/esm/icons/milk.mjs'
import { __iconData as packagePlus } from '@lucide/vue/dist/esm/icons/package-plus.mjs'
import { __iconData as qrCode } from '@lucide/vue/dist/esm/icons/qr-code.mjs'
import { __iconData as receiptText } from '@lucide/vue/dist/esm/icons/receipt-text.mjs'
import { __iconData as scanLine } from '@lucide/vue/dist/esm/icons/scan-line.mjs'
import { __iconData as shieldCheck } from '@lucide/vue/dist/esm/icons/shield-check.mjs'
import { __iconData as shoppingBag } from '@lucide/vue/dist/esm/icons/shopping-bag.mjs'
import { __iconData as slidersHorizontal } from '@lucide/vue/dist/esm/icons/sliders-horizontal.mjs'
import { __iconData as store } from '@lucide/vue/dist/esm/icons/store.mjs'
import { __iconData as tags } from '@lucide/vue/dist/esm/icons/tags.mjs'
import { __iconData as ticket } from '@lucide/vue/dist/esm/icons/ticket.mjs'
import { __iconData as undo2 } from '@lucide/vue/dist/esm/icons/undo-2.mjs'
import { __iconData as userRound } from '@lucide/vue/dist/esm/icons/user-round.mjs'
import { __iconData as usersRound } from '@lucide/vue/dist/esm/icons/users-round.mjs'
import { __iconData as wallet } from '@lucide/vue/dist/esm/icons/wallet.mjs'
import { __iconData as walletCards } from '@lucide/vue/dist/esm/icons/wallet-cards.mjs'
import drink from './drink.webm?inline'
import { sendFile } from './files'
import { mapTile } from './mapTile'

type Icon = typeof layers

/** Icons of menu entries, by the number in their picture's path. */
const menu: Record<string, Icon> = {
  9: ticket,
  15: chartLine,
  22: boxes,
  24: tags,
  25: shoppingBag,
  27: layers,
  31: badgePercent,
  32: userRound,
  33: megaphone,
  37: scanLine,
  39: slidersHorizontal,
  40: bell,
  46: headset,
  47: image,
  48: packagePlus,
  51: cloud,
  53: receiptText,
  55: walletCards,
  61: shieldCheck,
  63: usersRound,
  77: calendarClock,
  78: qrCode,
  79: undo2,
}
/** Icons by a picture's folder: `coffee` for `/pictures/coffee/3.svg`. */
const motifs: Record<string, Icon> = {
  candy,
  codes: qrCode,
  coffee,
  dairy: milk,
  drinks: cupSoda,
  fruit: apple,
  invitations: usersRound,
  materials: layers,
  meals: shoppingBag,
  members: userRound,
  papers: receiptText,
  shop: store,
  snacks: cookie,
  supplies: boxes,
}

/** Icons of menu entries that share a number, by number and entry. */
const own: Record<string, Icon> = {
  '53 productStatistics': chartBar,
  '53 equipmentList': store,
  '22 freightChannelTemplate': layoutGrid,
  '78 rechargePlan': wallet,
}

/** Pictures in instructions for the operator. */
const examples: Record<string, Icon> = {
  '/pay.png': qrCode,
  '/channel.png': boxes,
  '/source.png': image,
  '/business.jpg': qrCode,
  '/wx_sh.jpg': qrCode,
  '/business_ali.png': qrCode,
}

const svg = (size: string, body: string) =>
  new Response(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size}">${body}</svg>`, {
    headers: { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600' },
  })

const drawn = ({ node }: Icon, place: string, colour: string) =>
  `<g transform="${place}" fill="none" stroke="${colour}" stroke-width="1.75" stroke-linecap="round" stroke-linejoin="round">${node
    .map(
      ([tag, { key: _, ...shape }]) =>
        `<${tag} ${Object.entries(shape)
          .map(([name, value]) => `${name}="${value}"`)
          .join(' ')}/>`,
    )
    .join('')}</g>`

/** Icons for advertising material. */
const sold = [cupSoda, coffee, cookie, candy, milk, iceCreamCone]

/** A video of a glass that fills. */
const clip = Uint8Array.from(atob(drink.split(',')[1]!), letter => letter.charCodeAt(0))

export const picturePaths = ['/pictures', '/tolvoImg', '/tiles', ...Object.keys(examples)]

export function drawPicture(path: string, request: Request): Response | undefined {
  const of = new URL(request.url).searchParams.get('of') ?? ''
  const item = /^\/tolvoImg\/item_(\d+)\.png$/.exec(path)?.[1]
  if (item)
    return svg(
      '42 42',
      `<path fill="#e5f3ee" d="M0 0h42v42H0z"/>${drawn(own[`${item} ${of}`] ?? menu[item] ?? layers, 'translate(10.5 10.5) scale(.875)', '#0a5f4a')}`,
    )
  const cream = /^\/tolvoImg\/collocate_(\d+)\.png$/.exec(path)?.[1]
  if (cream) {
    const hue = Number(cream) * 70
    return svg(
      '96 96',
      `<path fill="hsl(${hue} 60% 92%)" d="M0 0h96v96H0z"/>${drawn(iceCreamCone, 'translate(18 18) scale(2.5)', `hsl(${hue} 45% 35%)`)}`,
    )
  }
  if (path.startsWith('/tolvoImg/') && !path.endsWith('.pdf'))
    return svg(
      '390 844',
      '<path fill="#f4f5f7" d="M0 0h390v844H0z"/><circle cx="340" cy="90" r="190" fill="#bfe0d5"/><circle cx="30" cy="760" r="230" fill="#cfe3dd"/>',
    )
  const tile = /^\/tiles\/(1?\d)\/(\d+)\/(\d+)\.svg$/.exec(path)?.slice(1).map(Number)
  if (tile) return svg('256 256', mapTile(...(tile as [number, number, number])))
  const example = examples[path]
  if (example)
    return svg(
      '390 560',
      `<path fill="#e5f3ee" d="M0 0h390v560H0z"/><rect x="75" y="50" width="240" height="460" rx="28" fill="#fff"/>${drawn(example, 'translate(123 208) scale(6)', '#0a5f4a')}`,
    )
  if (!path.startsWith('/pictures/')) return undefined
  const material = /^\/pictures\/material\/(\d+)\.(\w+)$/.exec(path)
  if (material?.[2] === 'webm')
    return sendFile(request, {
      type: 'video/webm',
      size: clip.length,
      read: (first, last) => clip.slice(first, last + 1),
    })
  if (material) {
    const hue = (Number(material[1]) * 47) % 360
    return svg(
      '270 480',
      `<path fill="hsl(${hue} 60% 88%)" d="M0 0h270v480H0z"/><circle cx="135" cy="240" r="100" fill="#fff"/>${drawn(sold[Number(material[1]) % sold.length]!, 'translate(75 180) scale(5)', `hsl(${hue} 50% 35%)`)}`,
    )
  }
  const motif = motifs[path.split('/')[2]!] ?? image
  return svg('96 96', `<path fill="#f4f5f7" d="M0 0h96v96H0z"/>${drawn(motif, 'translate(24 24) scale(2)', '#68707d')}`)
}
