/*
 * Turns an industry code into table cells and into plain text. The danger class is looked up by
 * the code's id in `lookups.naceCodes`, so a reference that carries just an `_id` is enough for
 * it.
 */
import type { ReferenceItem } from '@/core/records/types'
import { label } from '@/framework/renderers/factories'
import { lookups, nameIn } from '@/framework/renderers/lookups'
import { emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { codeText, t } from '@/ui/translate'

/**
 * An id without a name is shown alone, as `filter(Boolean)` drops the empty part and with it the
 * dash.
 */
const codeAndName =
  (list: 'naceCodes' | 'naicsCodes'): RendererKind<Partial<ReferenceItem> | null | undefined> =>
  (code, type) =>
    code?._id ? [code._id, nameIn(list, code)].filter(Boolean).join(' - ') : emptyCell(type)

export const naceCode = codeAndName('naceCodes')
export const naicsCode = codeAndName('naicsCodes')

/** How dangerous the work of an industry is. */
export const dangerOfIndustry = label(({ _id = '' }: Partial<ReferenceItem>) => {
  // An id that the list lacks gives undefined here, so no translation key is built from it.
  const danger = lookups.naceCodes[_id]?.warningClassification
  return danger && codeText(`COMPANY.WARNING_CLASSIFICATION.${danger}`)
})

/** The code as text, with what its industry's danger is. */
export function naceCodeWithDanger(code: ReferenceItem): string {
  const danger = lookups.naceCodes[code._id]?.warningClassification
  const text = `${code._id} : ${nameIn('naceCodes', code)}`
  if (!danger) return text
  return `${text} (${t('LIST.GENERAL.DANGER_CLASSIFICATION')}: ${codeText(`COMPANY.WARNING_CLASSIFICATION.${danger}`)})`
}
