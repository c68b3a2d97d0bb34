import { vuetify } from '../theme/vuetify'

const { colors } = vuetify.theme.themes.value.light!

export const ink = String(colors['on-surface'])
export const quiet = String(colors.quiet)
export const surface = String(colors.surface)
export const hairline = '#e6e9ed'
/** Where a map has nothing to tell. */
export const blank = '#eef1f4'
export const font = "'Inter Variable', Inter, system-ui, sans-serif"

/** Twelve series stand apart from each other, also for the colour-blind, and none looks like a status. */
export const palette = [
  String(colors.primary),
  '#949635',
  '#8762ad',
  '#c7778e',
  '#233478',
  '#6395dc',
  '#75511a',
  '#67cdb7',
  '#5e1747',
  '#deb560',
  '#3d3a02',
  '#b9b0fe',
]

const channelsOf = (colour: string): number[] =>
  (colour.match(/[\da-f]{2}/gi) ?? []).map((channel) => Number.parseInt(channel, 16))

const colourOf = (channels: number[]): string =>
  `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`

/** Adds the same share to red, green and blue; a negative one darkens. */
export function brighten(colour: string, share: number): string {
  const change = Math.trunc(share * 255)
  return colourOf(channelsOf(colour).map((channel) => Math.min(255, Math.max(0, channel + change))))
}

/** A colour for a share of the highest value. */
export type ColourStop = readonly [share: number, colour: string]
export type ColourScheme = 'standard' | 'monochrome' | 'vibrant' | 'plain'

const white = '#ffffff'

/** How a map is coloured between nothing and the highest value. */
export function createColorAxisConfig(
  colours: readonly string[],
  scheme: ColourScheme = 'standard',
): ColourStop[] {
  const [first = palette[0]!, second = first, third = second] = colours
  const stops: Record<ColourScheme, ColourStop[]> = {
    standard: [
      [0, white],
      [0.5, brighten(second, -0.135)],
      [1, brighten(first, -0.135)],
    ],
    monochrome: [
      [0, brighten(first, 0.45)],
      [0.5, first],
      [1, brighten(first, -0.3)],
    ],
    vibrant: [
      [0, white],
      [0.3, third],
      [0.6, second],
      [1, first],
    ],
    plain: [
      [0, white],
      [1, first],
    ],
  }
  return stops[scheme]
}

export function colourAt(stops: readonly ColourStop[], share: number): string {
  const next = Math.max(
    1,
    stops.findIndex(([at]) => at >= share),
  )
  const [from, start] = stops[next - 1]!
  const [to, end] = stops[next]!
  const way = (share - from) / (to - from)
  const target = channelsOf(end)
  return colourOf(
    channelsOf(start).map((channel, index) => Math.round(channel + (target[index]! - channel) * way)),
  )
}
