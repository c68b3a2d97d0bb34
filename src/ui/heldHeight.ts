/**
 * For a row whose decision leaves it fewer buttons: it stays as high as it was pressed, and the next ones where they are.
 *
 * @example <li @click.capture="holdHeight">
 */
export function holdHeight({ currentTarget }: Event): void {
  const row = currentTarget as HTMLElement
  row.style.minHeight = `${row.getBoundingClientRect().height}px`
}
