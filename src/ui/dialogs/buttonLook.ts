import type { ButtonStyle } from './dialogs'

/** How a button of each style is drawn. */
export const buttonLook = (style: ButtonStyle = 'default') =>
  style === 'default'
    ? ({ variant: 'outlined', color: undefined } as const)
    : ({ variant: 'flat', color: style } as const)
