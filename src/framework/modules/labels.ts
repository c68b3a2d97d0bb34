import { codeText, t } from '@/ui/translate'

/** Where the texts of a code's values are. */
export interface LabelDef {
  /** The key of a value's text is this, a dot and the value. */
  prefix?: string
  /** In place of the prefix; a value without a key is made readable, one with the key "" shows nothing. */
  keyOf?(value: string): string | undefined
  /** Key of the text for a missing value. */
  empty?: string
}

const labels = new Map<string, LabelDef>()

/**
 * Translates coded values by the name under which a module declared their `labels`.
 *
 * @example labelService.label('zoneType', zone.zoneType)
 */
export const labelService = {
  register(given: Record<string, LabelDef>): void {
    for (const [name, label] of Object.entries(given)) labels.set(name, label)
  },

  /** A value of an unknown kind is made readable. The server sends some codes as `{ name }`. */
  label(name: string, code: string | number | { name?: string } | null | undefined): string {
    const value = typeof code === 'object' ? code?.name : code
    const { prefix, keyOf, empty = 'UNDEFINED' } = labels.get(name) ?? {}
    if (value === null || value === undefined || value === '') return empty && t(empty)
    const key = prefix ? `${prefix}.${value}` : keyOf?.(String(value))
    return codeText(key ?? String(value))
  },
}
