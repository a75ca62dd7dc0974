// Draws the tiles of an invented map. Zooming in keeps the rivers and streets, and adds smaller ones.

/** In pixels from the tile's upper left corner. */
type Place = readonly [x: number, y: number]

/** A hash of the numbers, from 0 to 1. */
function chance(...numbers: number[]): number {
  let mixed = 7
  for (const number of numbers) {
    mixed = Math.imul(mixed ^ number, 0x9e3779b1)
    mixed ^= mixed >>> 15
  }
  return (mixed >>> 0) / 2 ** 32
}

const size = 256
const along = ([ax, ay]: Place, [bx, by]: Place, part = 0.5): Place => [ax + (bx - ax) * part, ay + (by - ay) * part]
const path = (places: readonly Place[]) => `M${places.map(place => place.map(Math.round).join(' ')).join('L')}`
const isBeyond = (numbers: number[]) => Math.max(...numbers) < -20 || Math.min(...numbers) > size + 20

/** Distances between rivers, as parts of the world's width. Small rivers show only when zoomed in. */
const valleys = [1 / 2, 1 / 32, 1 / 512, 1 / 8192]

export function mapTile(zoom: number, column: number, row: number): string {
  const world = size * 2 ** zoom
  const [left, top] = [column * size, row * size]

  let rivers = ''
  for (const valley of valleys.map(part => part * world).filter(width => width > 200)) {
    const bend = (y: number) => {
      const way = (y + top) / valley
      return (
        (0.35 * way + 0.25 * Math.sin(way * 2.1 + 1) + 0.12 * Math.sin(way * 5.3) + 0.04 * Math.sin(way * 17)) * valley
      )
    }
    const first = Math.floor((left - bend(0)) / valley) - 1
    for (let river = first; river < first + 4; river++) {
      const bank = (side: number) =>
        Array.from({ length: 17 }, (_, i): Place => [(river + side) * valley + bend(i * 16) - left, i * 16])
      rivers += `${path([...bank(0), ...bank(0.035).reverse()])}z`
    }
  }

  let parks = ''
  /** SVG paths, from alleys to main roads. */
  const ways = ['', '', '', '']
  /**
   * A street's position in `ways`: how often its number can be halved. Each step of `build` doubles the numbers of the earlier
   * streets, so the first ones become main roads.
   */
  const rank = (street: number) => (street ? Math.min(3, Math.log2(street & -street)) : 3)
  /** Divides a block into four by streets, and each quarter again. */
  function build(
    step: number,
    x: number,
    y: number,
    [a, b, c, d]: readonly [Place, Place, Place, Place],
    park = false,
  ) {
    if (isBeyond([a[0], b[0], c[0], d[0]]) || isBeyond([a[1], b[1], c[1], d[1]])) return
    const isPark = park || (step > 3 && chance(step, x, y) < 0.035)
    if (step === zoom + 2) {
      if (isPark) parks += `${path([a, b, d, c])}z`
      ways[rank(y)] += path([a, b])
      ways[rank(x)] += path([a, c])
      return
    }
    const [next, x2, y2] = [step + 1, x * 2, y * 2]
    /** Where a side is divided, from 0 to 1. Blocks that share a side get the same value. */
    const part = (x: number, y: number) => 0.42 + 0.16 * chance(next, x % 2 ** next, y)
    const north = along(a, b, part(x2 + 1, y2))
    const south = along(c, d, part(x2 + 1, y2 + 2))
    const west = along(a, c, part(x2, y2 + 1))
    const east = along(b, d, part(x2 + 2, y2 + 1))
    const middle = along(along(north, south), along(west, east))
    build(next, x2, y2, [a, north, west, middle], isPark)
    build(next, x2 + 1, y2, [north, b, middle, east], isPark)
    build(next, x2, y2 + 1, [west, middle, c, south], isPark)
    build(next, x2 + 1, y2 + 1, [middle, east, south, d], isPark)
  }
  const [right, bottom] = [world - left, world - top]
  build(0, 0, 0, [
    [-left, -top],
    [right, -top],
    [-left, bottom],
    [right, bottom],
  ])

  const [alleys, streets, roads, mainRoads] = ways.map((way, i) => `<path stroke-width="${3 + 2 * i}" d="${way}"/>`)
  // An opacity below 1 makes browsers draw the group as one layer. Otherwise the grey ground would show through the streets at the
  // tile's edges.
  return `<g opacity=".999" fill="none" stroke="#fff" stroke-linecap="round"><path fill="#eef0f3" stroke="none" d="M0 0h256v256H0z"/>${alleys}${streets}<path fill="#d3e8dc" stroke="#d3e8dc" d="${parks}"/><path fill="#bcd9ea" stroke="none" d="${rivers}"/>${roads}${mainRoads}</g>`
}
