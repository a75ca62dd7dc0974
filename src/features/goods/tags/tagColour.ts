/*
 * Converts a tag's colour between its stored text, "red,green,blue,opacity", and the hex and
 * opacity that the form edits, and derives styles from it. Both directions of use start in
 * `partsOf`, which turns any text into numbers within range. The styles blend the colour with its
 * ground before they compare contrasts.
 */
import type { Joined } from '@/api/records'

/** `hex`: "#rrggbb". `opacity`: 0 to 1. */
export interface TagColour {
  hex: string
  opacity: number
}

/**
 * `|| 0` catches NaN, which would otherwise pass through `Math.max` and `Math.min`.
 */
const between = (value: number, most: number) => Math.min(Math.max(value || 0, 0), most)
function partsOf(colour: Joined) {
  // The defaults fill only missing parts: "255,0,0" gets an opacity of 1.
  const [red = 0, green = 0, blue = 0, opacity = 1] = colour.split(',').map(Number)
  return { rgb: [red, green, blue].map(part => Math.round(between(part, 255))), opacity: between(opacity, 1) }
}

export function readTagColour(colour: Joined): TagColour {
  const { rgb, opacity } = partsOf(colour)
  // Padding keeps two digits per part: 10 is "a" and becomes "0a".
  return { hex: `#${rgb.map(part => part.toString(16).padStart(2, '0')).join('')}`, opacity }
}

export const writeTagColour = ({ hex, opacity }: TagColour): Joined =>
  [...[1, 3, 5].map(at => parseInt(hex.slice(at, at + 2), 16)), opacity].join()

type Rgb = readonly number[]
const white: Rgb = [255, 255, 255]
const ink: Rgb = [23, 27, 34]

/**
 * The added 0.05 keeps `contrast` from dividing by zero: white is 1.05 and black 0.05, a contrast
 * of 21.
 */
const brightness = ([red = 0, green = 0, blue = 0]: Rgb) =>
  0.2126 * (red / 255) ** 2.2 + 0.7152 * (green / 255) ** 2.2 + 0.0722 * (blue / 255) ** 2.2 + 0.05
const contrast = (one: Rgb, other: Rgb) => {
  const [a, b] = [brightness(one), brightness(other)]
  return Math.max(a, b) / Math.min(a, b)
}

function shown(colour: Joined) {
  const { rgb, opacity } = partsOf(colour)
  // Red at opacity 0.5 on white gives 255, 127.5, 127.5.
  const over = (ground: Rgb) => rgb.map((part, i) => part * opacity + ground[i]! * (1 - opacity))
  return { css: `rgba(${[...rgb, opacity].join()})`, over }
}

/** The style of a text in the tag's colour, on white or dark, whichever has more contrast. */
export function tagStyle(colour: Joined) {
  const { css, over } = shown(colour)
  const isLight = contrast(over(ink), ink) > contrast(over(white), white)
  return { color: css, ...(isLight && { background: 'var(--ink)' }) }
}

/** The style of an area in the tag's colour, with readable text. */
export function swatchStyle(colour: Joined) {
  const { css, over } = shown(colour)
  // The area lies on white in both cases; only the text on it varies. At opacity 0 it is white
  // itself, so the text is dark.
  const isLight = contrast(over(white), ink) > contrast(over(white), white)
  return { background: css, color: isLight ? 'var(--ink)' : '#fff' }
}
