import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { otherwise } from '@/core/records/requests'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import { documentsAddress, type StoredDocument } from '@/framework/documents/documents'
import type { PendingValues } from '@/framework/router/stateDef'
import { t } from '@/ui/translate'
import type { Blueprint } from './blueprint'

/** Drawings of the first generation are lists of canvases, which no editor opens any more. */
export function blueprintFormat(json: unknown): 'v1' | 'v2' {
  try {
    const drawing: unknown = typeof json === 'string' && json ? JSON.parse(json) : json
    return Array.isArray(drawing) && drawing[0]?.canvasId ? 'v1' : 'v2'
  } catch {
    return 'v2'
  }
}

/** Pictures for drawings, and the logos, of a record's company, or of the company that the record is. */
export async function readImages(record: TulanRecord): Promise<StoredDocument[]> {
  const { _id, companyRef, companyRefs } = record
  const companyId = companyRef?._id ?? companyRefs?.[0]?._id ?? _id
  if (!companyId) return []
  const query: EntityQuery = { companyIds: [companyId], resourceCategoryIds: ['RC11', 'RC12'] }
  return entityService.queryList(documentsAddress, query)
}

/** The page opens without them; the user has been told that they can't be read. */
const imagesOrNone = (record: TulanRecord) => readImages(record).catch(otherwise<StoredDocument[]>([]))

export const imagesOfOpened = async ({ record }: PendingValues) => imagesOrNone(await record)
export const imagesOfCompany = async ({ company }: PendingValues) => imagesOrNone(await company)

export async function openedBlueprint({ record }: PendingValues): Promise<Blueprint> {
  const blueprint: Blueprint = await record
  const { companyRef, ownerId } = blueprint
  if (companyRef && ownerId) companyRef.ownerId ??= ownerId
  return blueprint
}

/** The server gives it the rest when it is first saved. */
export async function newBlueprint({ company, params }: PendingValues): Promise<Blueprint> {
  const drawnFor = await company
  return {
    name: t('BLUEPRINT.NAME_FOR', { company: drawnFor.name }),
    companyRef: createReference(drawnFor),
    json: '[]',
    stemmingEntityRefs: params.emergencyPlan ? [params.emergencyPlan] : [],
  }
}
