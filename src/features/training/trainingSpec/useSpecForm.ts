import { createReference } from '@/core/records/references'
import { entityService, page, useEntityDetail, useRead } from '@/framework/recordScreen'
import type { DetailRecord, EntityDetailOptions } from '@/framework/records/entityDetail'
import { type CustomTrainingSpec, readTrainingSpecs } from './trainingSpec'

type Requirement = DetailRecord &
  Pick<CustomTrainingSpec, 'minDurationInMinutesCalculator' | 'necessityStrategy'>

interface SpecFormOptions<Spec extends Requirement> extends EntityDetailOptions<Spec> {
  address: 'custom-training-spec' | 'custom-certificate-spec'
}

/**
 * The life cycle of a training or a certificate that employees may have to have, with what its form reads while
 * it is edited. `RequirementFields` are the fields that both have.
 */
export function useSpecForm<Spec extends Requirement>(options: SpecFormOptions<Spec>) {
  const screen = useEntityDetail<Spec>({
    ...options,
    prepare(spec) {
      spec.minDurationInMinutesCalculator ??= { _class: '.FixedValueMinDurationCalculator' }
      spec.necessityStrategy ??= {}
      options.prepare?.(spec)
    },
  })
  const { record } = screen
  return {
    screen,
    /** Their names are taken. */
    specs: useRead(
      () => screen.beingEdited,
      () => entityService.queryList(options.address, {}),
    ),
    /** Every training that can be named. */
    trainings: useRead(
      () => screen.beingEdited && (record.ownerId ?? page.user?.ownerIds?.[0]),
      async (ownerId) => (await readTrainingSpecs(ownerId)).map((spec) => createReference(spec)),
    ),
  }
}
