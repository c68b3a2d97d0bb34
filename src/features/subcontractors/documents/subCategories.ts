import { reactive } from 'vue'
import { referenceService } from '@/core/records/referenceService'
import { otherwise } from '@/core/records/requests'
import { attempt } from '@/ui/attempt'
import { askText } from './askText'

/** Texts that narrow a category of documents, such as the trades of a qualification; by the category's id. */
export interface SubCategories {
  of(categoryId: string): readonly string[]
  /** Asks for another one, and offers it from then on; nothing when the user gave up. */
  askForNew(categoryId: string): Promise<string | undefined>
}

/** Each entry is a category's id and a text; anything else is left out. */
export function bySubCategory(entries: readonly string[]): Record<string, string[]> {
  const known: Record<string, string[]> = {}
  for (const entry of entries) {
    const [categoryId = '', text, ...more] = entry.split('|')
    if (text !== undefined && !more.length) (known[categoryId] ??= []).push(text)
  }
  return known
}

/** Those that the tenant's jobs have used; the server learns of new ones with the job. */
export function useSubCategories(ownerId: () => string | undefined): SubCategories {
  const known = reactive<Record<string, string[]>>({})
  void attempt(async () => {
    const id = ownerId()
    const entries = id && (await referenceService.getSubcontractorDocumentSubTypes(id).catch(otherwise([])))
    if (!entries) return
    for (const [categoryId, texts] of Object.entries(bySubCategory(entries)))
      known[categoryId] = [...new Set([...texts, ...(known[categoryId] ?? [])])]
  })
  return {
    of: (categoryId) => known[categoryId] ?? [],
    async askForNew(categoryId) {
      const text = await askText({
        title: 'SUBCONTRACTOR.NEW_DOCUMENT_SUB_CATEGORY',
        label: 'SUBCONTRACTOR.DOCUMENT_SUB_CATEGORY',
      })
      const texts = (known[categoryId] ??= [])
      if (text && !texts.includes(text)) texts.push(text)
      return text
    },
  }
}
