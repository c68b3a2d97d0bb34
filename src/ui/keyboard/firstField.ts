const fields = `input:not([type='hidden'], [type='file'], [type='search'], :disabled), select:enabled,
  textarea:not([aria-hidden], :disabled), [contenteditable='true']`

/**
 * The first input below `top` pixels and above the end of the window.
 *
 * @example firstFieldInView(form)?.focus({ preventScroll: true })
 */
export const firstFieldInView = (container: Element, top = 0): HTMLElement | undefined =>
  [...container.querySelectorAll<HTMLElement>(fields)].find((field) => {
    const box = field.getBoundingClientRect()
    return box.height > 0 && box.top >= top && box.bottom <= window.innerHeight
  })
