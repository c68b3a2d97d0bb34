/*
 * Offers fixed lists of enum constants as reference lists. Each class name in the table becomes a
 * key with 'enum/' in front, and its constants are the list under that key.
 */
import { defineArea } from '../../areas.ts'

/**
 * Starts every key of the table, so a change here changes all the addresses the client asks with.
 */
const model = 'com.halvestor.tulan.model'

/** Constant names of the server's enums, by class. */
const enums: Record<string, string[]> = {
  [`${model}.employee.RegistrationType`]: ['EMPLOYEE', 'INTERN', 'STUDENT', 'EMPLOYEE_RELATIVE'],
  [`${model}.managingentity.authentication.MfaUserType`]: [
    'MANAGING_USER',
    'LIMITED_USER',
    'SUBCONTRACTOR_USER',
  ],
  [`${model}.managingentity.authentication.MfaAuthenticationType`]: ['NONE', 'OTP'],
  [`${model}.managingentity.authentication.MfaChannel`]: ['SMS', 'EMAIL'],
  [`${model}.employee.EmployeeCriticalityType`]: ['CRITICAL', 'IMPORTANT', 'REGULAR'],
  [`${model}.pharma.adverse.AdverseReactionSource`]: ['SPONTANEOUS', 'LITERATURE', 'CLINICAL_STUDY'],
  [`${model}.pharma.adverse.SubmitterType`]: ['PHYSICIAN', 'PHARMACIST', 'PATIENT', 'LITERATURE', 'OTHER'],
  [`${model}.pharma.adverse.AdverseSeriousnessState`]: ['SERIOUS', 'NOT_SERIOUS'],
  [`${model}.pharma.adverse.AdverseReactionResult`]: [
    'RECOVERED',
    'RECOVERING',
    'NOT_RECOVERED',
    'FATAL',
    'UNKNOWN',
  ],
}

/**
 * Built once on loading; a new entry in the table needs no further step.
 */
export default defineArea({
  references: Object.fromEntries(Object.entries(enums).map(([name, values]) => [`enum/${name}`, values])),
})
