import { t } from '@/ui/translate'

/** How the values of a field are called. */
export interface LabelDef {
  /** The key of a value's text is this, a dot and the value. */
  prefix: string
  /** Key of the text for a missing value. */
  empty?: string
}

const labels = new Map<string, LabelDef>()

/** The names of states and other codes, for whoever knows only the kind of a value. */
export const labelService = {
  register(given: Record<string, LabelDef>): void {
    for (const [name, label] of Object.entries(given)) labels.set(name, label)
  },

  /** An unknown kind leaves the value as it is. */
  label(name: string, value: string | number | null | undefined): string {
    const { prefix, empty = 'UNDEFINED' } = labels.get(name) ?? {}
    if (value === null || value === undefined || value === '') return t(empty)
    return prefix ? t(`${prefix}.${value}`) : String(value)
  },
}
