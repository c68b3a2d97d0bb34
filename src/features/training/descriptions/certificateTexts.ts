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
export function textsFor(current: CertificateTexts, { trainings, index, before }: Choice): CertificateTexts {
  const former = before && textsFor({}, { trainings: before, index })
  const own = (name: keyof CertificateTexts) =>
    (current[name] === former?.[name] ? undefined : current[name]) || undefined
  const [description, scope] = [own('certificateDescription'), own('attendeeScopeDescription')]

  const fixed = findOverridingCertificateSpec(trainings, index)
  if (fixed) {
    const fixedScope = fixed.attendeeScopeDescription
    return {
      certificateDescription: fixed.certificateDescription,
      attendeeScopeDescription: before ? fixedScope || scope : scope || fixedScope,
    }
  }
  const offered = textsOfFirst(trainings, index)
  return {
    certificateDescription: description ?? offered.certificateDescription,
    attendeeScopeDescription: scope ?? offered.attendeeScopeDescription,
  }
}
