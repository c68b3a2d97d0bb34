import { type Column, column, page } from '@/framework/recordScreen'
import { bloodPressure, type HealthVital } from './healthVital'

/** What was measured, on the lists of vital signs and on the pages of health records. */
export const measureColumns: Column<HealthVital>[] = [
  column<HealthVital>(
    'INTERVENTION.BLOOD_PRESSURE',
    'diastolicPressure',
    (_value, type, vital) => (type === 'sort' ? vital.sistolicPressure : bloodPressure(vital)),
    { card: 'text', wraps: true },
  ),
  column('EMPLOYEE.BMI_SCORE', 'bodyMassIndex', 'BMI_SCORE', { card: 'start' }),
  column('EMPLOYEE.BMI_CATEGORY', 'bodyMassIndex', 'BMI_TYPE', { card: 'end', wraps: true }),
  column('INTERVENTION.WEIGHT', 'weight', 'INTEGER_NULLABLE', { wraps: true }),
  column('INTERVENTION.HEIGHT', 'height', 'INTEGER_NULLABLE', { wraps: true }),
  column('INTERVENTION.PULSE_RATE', 'pulseRate', 'INTEGER_NULLABLE', { wraps: true }),
  column('INTERVENTION.BODY_TEMPERATURE', 'bodyTemperature', 'INTEGER_NULLABLE', { wraps: true }),
  column('FORMS.DATETIME', 'startTime', 'DATETIME_SORT', {
    card: 'title',
    order: 'desc',
    wraps: true,
    keptInSight: true,
  }),
  column('FORMS.RELATED_ENTITIES', 'stemmingEntityRefs', 'ENTITY_RELATION', { wraps: true }),
]

/** Vital signs are corrected and deleted by whoever took them. */
export const isOwn = ({ createdByRef }: HealthVital): boolean => createdByRef?._id === page.user?._id
