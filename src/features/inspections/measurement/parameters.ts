/*
 * Reads the qualitative subjects from the reference service and types them as parameter groups;
 * the cast converts nothing at run time.
 */
import { referenceService } from '@/core/records/referenceService'
import type { MeasurementParameterGroup } from './measurement'

export const readParameterGroups = async () =>
  (await referenceService.getQualitativeSubjects()) as unknown as MeasurementParameterGroup[]
