/** Puts the cursor where the user goes on: into the first field that is still empty. */
export function focusFirstEmpty(within: ParentNode): void {
  const fields = [...within.querySelectorAll<HTMLInputElement>('input:not([type=checkbox], :disabled)')]
  const field = fields.find(({ value }) => !value) ?? fields.at(-1)
  field?.focus({ preventScroll: true })
}
