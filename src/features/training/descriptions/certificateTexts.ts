import { fillIn } from '@/core/records/fillIn'
import type { CustomCertificateSpec } from '../certificateSpec/certificateSpec'
import type { SessionSpec } from '../training/trainingSession'

/** What a session has printed on its certificates. */
export interface CertificateTexts {
  certificateDescription?: string
  attendeeScopeDescription?: string
}

/** By the id of a training: the certificate that speaks for it. */
export type CertificateSpecIndex = ReadonlyMap<string, CustomCertificateSpec>

/** The first certificate that requires a training speaks for it, unless a later one overrides descriptions. */
export function indexCertificateSpecsByTrainingSpecId(
  specs: readonly CustomCertificateSpec[],
): CertificateSpecIndex {
  const index = new Map<string, CustomCertificateSpec>()
  for (const spec of specs)
    for (const { _id } of spec.requiredTrainingSpecRefs ?? []) {
      const known = index.get(_id)
      if (_id && (!known || (!known.shouldOverrideCertDesc && spec.shouldOverrideCertDesc)))
        index.set(_id, spec)
    }
  return index
}

/** The certificate whose description is fixed by regulation, if one of the trainings leads to such. */
export const findOverridingCertificateSpec = (
  trainings: readonly SessionSpec[],
  index: CertificateSpecIndex,
): CustomCertificateSpec | undefined =>
  trainings
    .map(({ _id = '' }) => index.get(_id))
    .find((spec) => spec?.shouldOverrideCertDesc && spec.certificateDescription)

function textsOfFirst([first]: readonly SessionSpec[], index: CertificateSpecIndex): CertificateTexts {
  const certificate = index.get(first?._id ?? '')
  return {
    certificateDescription: certificate?.certificateDescription || first?.certificateDescription,
    attendeeScopeDescription: certificate?.attendeeScopeDescription || first?.attendeeScopeDescription,
  }
}

interface Choice {
  trainings: readonly SessionSpec[]
  index: CertificateSpecIndex
  /** The trainings were chosen just now, in place of these. */
  before?: readonly SessionSpec[]
}

/**
 * The texts of a session with these trainings. What a regulation fixes replaces anything; else only what is
 * missing is filled in, and what still says what the trainings chosen before say.
 */
export function textsFor(
  { certificateDescription, attendeeScopeDescription }: CertificateTexts,
  { trainings, index, before }: Choice,
): CertificateTexts {
  const texts = { certificateDescription, attendeeScopeDescription }
  const former = before && textsFor({}, { trainings: before, index })
  const fixed = findOverridingCertificateSpec(trainings, index)
  if (!fixed) {
    fillIn(texts, textsOfFirst(trainings, index), former)
    return texts
  }
  const { attendeeScopeDescription: scope } = fixed
  fillIn(texts, { attendeeScopeDescription: scope }, before && scope ? texts : former)
  return { ...texts, certificateDescription: fixed.certificateDescription }
}
