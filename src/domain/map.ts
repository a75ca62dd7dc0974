// A web map is a square of tiles. Each zoom step doubles their number in both directions, from a single tile at zoom 0.

export interface Point {
  lng: number
  lat: number
}
/** A position from the top left of the map, as fractions of its width and height. */
export interface Spot {
  x: number
  y: number
}

const tileSize = 256
const radians = Math.PI / 180

export const toSpot = ({ lng, lat }: Point): Spot => ({
  x: lng / 360 + 0.5,
  y: 0.5 - Math.asinh(Math.tan(lat * radians)) / (2 * Math.PI),
})

/** Rounds to six decimals, about ten centimetres. */
export const toPoint = ({ x, y }: Spot): Point => ({
  lng: Number(((((x % 1) + 1) % 1) * 360 - 180).toFixed(6)),
  lat: Number((Math.atan(Math.sinh((0.5 - y) * 2 * Math.PI)) / radians).toFixed(6)),
})

/** The width of the whole map in pixels. */
export const worldWidth = (zoom: number): number => tileSize * 2 ** zoom

/** The tiles around `middle` that fill a box of `width` × `height` pixels. `address` is a URL with {x}, {y} and {z}. */
export function tilesAround(middle: Spot, zoom: number, width: number, height: number, address: string) {
  const count = 2 ** zoom
  const left = middle.x * worldWidth(zoom) - width / 2
  const top = middle.y * worldWidth(zoom) - height / 2
  const tiles: { key: string; url: string; left: number; top: number }[] = []
  for (let row = Math.max(0, Math.floor(top / tileSize)); row < count && row * tileSize < top + height; row++)
    for (let column = Math.floor(left / tileSize); column * tileSize < left + width; column++) {
      const fields: Record<string, number> = { x: ((column % count) + count) % count, y: row, z: zoom }
      const url = address.replace(/\{([xyz])\}/g, (_, name: string) => String(fields[name]))
      tiles.push({ key: `${zoom}/${column}/${row}`, url, left: column * tileSize - left, top: row * tileSize - top })
    }
  return tiles
}
