/*
 * Reads the stored files and analysis results for a job's documents and looks them up by file id.
 * Files are read in two steps, by related entity and then by id for those still unknown, and
 * gathered in a map that is kept between reads. Analyses are queried for the job's employees and
 * machinery alone, and only with the module enabled and the permission given.
 */
import { shallowReactive } from 'vue'
import { page } from '@/core/page'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import type { EntityReference } from '@/core/records/types'
import { onDocumentChange, queryDocuments, type StoredDocument } from '@/framework/documents/documents'
import type { SubcontractorJob } from '../job/subcontractorJob'
import type { DocumentAnalysisResult, JobDocuments } from './jobDocuments'
import type { RequiredDocumentItem } from './requiredDocuments'

const withoutFiles = {
  includeBinaryData: false,
  includeThumbnails: false,
  includeMediumImage: false,
  sort: false,
}
const idsOf = (references: readonly EntityReference[] = []) => references.map(({ _id }) => _id)

async function queryAnalyses(entityIds: string[]): Promise<Map<string, DocumentAnalysisResult>> {
  const answer = await entityService.customQuery<{ list?: DocumentAnalysisResult[] } | null>(
    'document-analysis-result',
    'with-resource-query/query',
    { onlyNotExpired: true, entityIds, ...withoutFiles },
  )
  // If several results name the same file, the last in the list wins. A missing answer gives an
  // empty map.
  return new Map((answer?.list ?? []).map((result) => [result.managedResourceRef?._id ?? '', result]))
}

/** What is known of the files in a job's documents. The job itself keeps little more than their names. */
export function useStoredFiles(
  job: () => SubcontractorJob,
  items: () => readonly RequiredDocumentItem[],
): Pick<JobDocuments, 'fileOf' | 'analysisOf'> {
  /** What was read stays while it is read again. */
  const known = shallowReactive(new Map<string, StoredDocument>())
  const keep = (documents: StoredDocument[]) =>
    documents.forEach((document) => known.set(document._id!, document))

  const people = () => [...idsOf(job().relatedEmployeeRefs), ...idsOf(job().relatedMachineryRefs)]
  const files = useRead(
    () => {
      const { _id } = job()
      const attached = items().flatMap(({ documents }) =>
        documents.flatMap(({ relatedResources }) => idsOf(relatedResources)),
      )
      // A job without an id gives no request. A file attached twice is asked for once: a, b, a
      // becomes a, b.
      return _id ? { entityIds: [...people(), _id], attached: [...new Set(attached)] } : undefined
    },
    async ({ entityIds, attached }) => {
      keep(await queryDocuments({ entityIds, ...withoutFiles }))
      // Has to follow the first `keep`, or files just found would be asked for again. With a and b
      // attached and a known, only b is queried.
      const missing = attached.filter((id) => !known.has(id))
      if (missing.length) keep(await queryDocuments({ ids: missing, ...withoutFiles }))
    },
  )
  onDocumentChange(files.reload)

  const isAnalysed =
    page.user!.isModuleEnabled('DOCUMENT_ANALYSIS_SUBCONTRACTOR') &&
    page.user!.hasPermission('DOCUMENT_ANALYSIS_SUBCONTRACTOR_LIST')
  const analyses = useRead(() => isAnalysed && people().length > 0 && people(), queryAnalyses)

  return {
    // Until a file has been read, the caller gets the job's own reference back.
    fileOf: (file) => known.get(file._id) ?? file,
    analysisOf: ({ _id }) => analyses.data?.get(_id),
  }
}
