import 'vue'

declare module 'vue' {
  interface HTMLAttributes {
    /** For entries of a list that a press on them may take away: see `gaps.ts`. Those of tables give their id. */
    'data-row'?: true | string
  }

  /**
   * What any component hands on to its root element; templates are checked against it.
   * `unknown` leaves a component's own property of that name its own type.
   */
  interface ComponentCustomProps {
    autocapitalize?: unknown
    autocomplete?: unknown
    autofocus?: unknown
    form?: unknown
    href?: unknown
    id?: unknown
    inputmode?: unknown
    lang?: unknown
    maxlength?: unknown
    placeholder?: unknown
    rel?: unknown
    role?: unknown
    spellcheck?: unknown
    tabindex?: unknown
    target?: unknown
    title?: unknown
    type?: unknown
    onBlur?: (event: FocusEvent) => void
    onClick?: (event: MouseEvent) => void
    onFocus?: (event: FocusEvent) => void
    onFocusin?: (event: FocusEvent) => void
    onFocusout?: (event: FocusEvent) => void
    onInput?: (event: Event) => void
    onKeydown?: (event: KeyboardEvent) => void
    onMousedown?: (event: MouseEvent) => void
    onPaste?: (event: ClipboardEvent) => void
    onPointerleave?: (event: PointerEvent) => void
    onPointermove?: (event: PointerEvent) => void
  }
}
