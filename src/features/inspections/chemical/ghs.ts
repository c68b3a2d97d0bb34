import { referenceService } from '@/core/records/referenceService'
import type { EntityReference, ReferenceItem } from '@/core/records/types'

/** A hazard class of the Globally Harmonized System, with its hazard and precautionary statements. */
export interface GhsClassification extends EntityReference {
  hazardType?: string
  hazardClass?: string
  hazardStatement?: string
  category?: string
  /** "N/A" stands for none. */
  subCategory?: string
  physicalStates?: string[]
  /** "GHS01" to "GHS09". */
  pictograms?: string[]
  preventionPCodeIds?: string[]
  responsePCodeIds?: string[]
  storagePCodeIds?: string[]
  disposalPCodeIds?: string[]
}

const sections = [
  ['CHEMICAL.GHS.PCODES.PREVENTION', 'preventionPCodeIds'],
  ['CHEMICAL.GHS.PCODES.RESPONSE', 'responsePCodeIds'],
  ['CHEMICAL.GHS.PCODES.STORAGE', 'storagePCodeIds'],
  ['CHEMICAL.GHS.PCODES.DISPOSAL', 'disposalPCodeIds'],
] as const

export const readClassifications = () => referenceService.getGhsClassifications<GhsClassification[]>()

/** A classification, or a reference to one, in full and with its precautions; null for an unknown one. */
export async function readDetails(given: GhsClassification) {
  const pCodes: ReferenceItem[] = await referenceService.getPCodes()
  const classification = given.hazardType
    ? given
    : (await readClassifications()).find(({ _id }) => _id === given._id)
  if (!classification) return null

  const precautions = sections.flatMap(([title, field]) => {
    // A code without a text can still be looked up elsewhere.
    const codes = classification[field]?.map((_id) => ({
      _id,
      name: pCodes.find((one) => one._id === _id)?.name,
    }))
    return codes?.length ? { title, codes } : []
  })
  return { ...classification, precautions }
}
