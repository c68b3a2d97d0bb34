/*
 * Draws each sign as an inline SVG from nothing but its path data. One factory wraps the path in a
 * 24 by 24 view box and sets the common stroke, so the signs share one line style, grow with the
 * font size and take the text colour around them.
 */
import { h, type FunctionalComponent } from 'vue'

/** The few signs of this page as lines, so that it needs no icon font. */
const line =
  (d: string): FunctionalComponent =>
  () =>
    h(
      'svg',
      {
        width: '1em',
        height: '1em',
        viewBox: '0 0 24 24',
        fill: 'none',
        stroke: 'currentColor',
        'stroke-width': 1.8,
        'stroke-linecap': 'round',
        'stroke-linejoin': 'round',
        'aria-hidden': 'true',
      },
      [h('path', { d })],
    )

/**
 * Closed by its final "z", so whatever is appended has to begin with a move ("M"), as the pupil
 * does.
 */
const lid = 'M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12z'
export const eye = line(`${lid}M12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6z`)
export const eyeOff = line(`${lid}M12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6zM4.5 4.5l15 15`)
export const refresh = line(
  'M20 11.5A8 8 0 0 0 5.6 7.2L4 9M4 4.5V9h4.5M4 12.5a8 8 0 0 0 14.4 4.3L20 15M20 19.5V15h-4.5',
)
export const check = line('M5 12.5l4.5 4.5L19 7.5')
export const cross = line('M6.5 6.5l11 11M17.5 6.5l-11 11')
export const globe = line(
  'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM3 12h18M12 3c2.5 2.5 3.7 5.5 3.7 9S14.5 18.5 12 21c-2.5-2.5-3.7-5.5-3.7-9S9.5 5.5 12 3z',
)
export const emptyBox = line(
  'M6.5 4h11A2.5 2.5 0 0 1 20 6.5v11a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 17.5v-11A2.5 2.5 0 0 1 6.5 4z',
)
/**
 * Repeats the outline of the empty box exactly, so that the frame stays in place when one sign
 * replaces the other.
 */
export const checkedBox = line(
  'M6.5 4h11A2.5 2.5 0 0 1 20 6.5v11a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 17.5v-11A2.5 2.5 0 0 1 6.5 4zM8 12.3l2.8 2.7L16 9.5',
)
