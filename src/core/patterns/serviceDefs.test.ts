/*
 * Holds the request patterns against the catalogue's addresses, against each other and against
 * chosen keys, then checks that the texts ask before a deletion. A key is a method, a colon and a
 * path. `sampleKeys` builds keys from the patterns themselves, so a new row is tested for overlaps
 * without a case of its own.
 */
import { describe, expect, it } from 'vitest'
import { otherAddresses } from '@/catalog/addresses'
import { recordTypes } from '@/catalog/recordTypes'
import { requestPatterns } from '@/catalog/requestPatterns'
import en from '@/core/texts/en.json'
import tr from '@/core/texts/tr.json'
import { getServiceDef, serviceDefs } from './serviceDefs'

/**
 * It has 24 characters, the exact length that "<id>" takes; with another length the sample keys
 * would not match their own patterns.
 */
const id = '5f2a9c81d4b07e63a1c9f0e2'

/** Request keys that a pattern has to match. */
function sampleKeys(request: string): string[] {
  const [methods = '', path = ''] = request.split(':')
  // "<any>" and "<some>" also match slashes, so they are filled with a bare id, an id with
  // something after it and an id with something before it. That brings out overlaps with longer
  // and shorter paths. A path without them gives the same key three times, which does no harm.
  const paths = [id, `${id}/complete`, `action/${id}`].map((any) =>
    path
      .replaceAll(/<any>|<some>/g, any)
      .replace('<id>', id)
      .replace('<word>', 'entity_1'),
  )
  // "PUT|POST:/x/<any>" gives two methods times three paths, so six keys.
  return methods.split('|').flatMap((method) => paths.map((filled) => `${method}:${filled}`))
}

/**
 * A row holds one request or a list of them; `flat` makes a list of either, and each request keeps
 * the name of its row.
 */
const requests = requestPatterns.flatMap(([name, row]) =>
  [row.request].flat().map((request) => ({ name, request })),
)

describe('request patterns', () => {
  // A pattern with a mistyped path never matches, and its call silently loses its messages and its overlay.
  it('name addresses of the catalogue', () => {
    const addresses = [...recordTypes.map((type) => type.path), ...otherAddresses]
    const unknown = requests.filter(({ request }) => {
      // Undefined for a request outside "/tulan/", which is then left out of the comparison.
      const path = request.split(':/tulan/')[1]
      // The slashes at the end make whole segments count: "incident/query" is under "incident",
      // but "incidents" is not.
      return path && !addresses.some((address) => `${path}/`.startsWith(`${address}/`))
    })
    // No page sends these two: their records are at "healthcare/intervention" and "non-conformity".
    expect(unknown.map(({ name }) => name)).toEqual(['listInterventions', 'nonconformityImportComplete'])
  })

  it('have names of their own, also across the areas', () => {
    const names = serviceDefs.map((row) => row.name)
    // `indexOf` gives the first place of a name, so what remains are the repetitions.
    expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([])
  })

  it('never match the same key twice', () => {
    // `getServiceDef` takes the first match and would hide an overlap, in which the order of the
    // rows decides. Here all matches are collected, and the key is given to `expect` so that a
    // failure names it.
    const matches = (key: string) => serviceDefs.filter((row) => row.pattern.test(key)).map((row) => row.name)
    for (const { name, request } of requests)
      for (const key of sampleKeys(request)) expect(matches(key), key).toEqual([name])
  })

  // Undefined stands for a key that no pattern matches. The cases near a match matter most: an id
  // one character too long, another case of a letter, a letter before the method, and a query
  // string that only some deletions accept.
  it.each([
    [`DELETE:/tulan/non-conformity/${id}`, 'deleteNonConformity'],
    [`DELETE:/tulan/non-conformity/${id}?byPassApproval`, undefined],
    [`DELETE:/tulan/resource/managed-resource/${id}?byPassApproval`, undefined],
    [`DELETE:/tulan/preventive/${id}?byPassApproval`, undefined],
    [`DELETE:/tulan/incident/${id}?byPassApproval`, 'deleteIncident'],
    [`DELETE:/tulan/employee/${id}`, 'deleteEmployee'],
    [`DELETE:/tulan/employee/${id}/ppe/${id}`, undefined],
    [`DELETE:/tulan/user/${id}`, 'deleteUser'],
    [`DELETE:/tulan/user/subcontractor-user/${id}`, 'deleteUserSubcontractor'],
    ['GET:/tulan/company', 'listCompanies'],
    [`GET:/tulan/company/${id}`, 'readCompany'],
    [`GET:/tulan/company/${id}/stdgroup`, 'readCompany'],
    [`DELETE:/tulan/company/${id}`, 'deleteCompany'],
    [`DELETE:/tulan/company/${id}0`, undefined],
    ['POST:/tulan/audit/query', undefined],
    ['POST:/tulan/audit/query/report/excel', 'auditReport'],
    ['GET:/PasswordReminder', 'passwordReminder'],
    ['GET:/password-reminder', 'passwordReminder'],
    ['GET:/reset-password', undefined],
    ['PUT:/tulan/psychological-exam', 'savePsychologicalExam'],
    ['POST:/tulan/psychological-exam', 'savePsychologicalExam'],
    ['POST:/tulan/Incident', undefined],
    ['xPOST:/tulan/incident', undefined],
    ['POST:/tulan/incident/query', undefined],
  ])('%s is %s', (key, name) => expect(getServiceDef(key)?.name).toBe(name))

  it('decide how a call is presented', () => {
    expect(getServiceDef(`DELETE:/tulan/job/${id}`)).toMatchObject({
      pop: true,
      dataWaiting: true,
      eventLog: true,
    })
    // `dataWaiting` can be compared with false because `serviceDefs` turns a flag missing from the
    // row into a boolean.
    expect(getServiceDef('POST:/tulan/scheduleable')).toMatchObject({ pop: true, dataWaiting: false })
    // The button styles lie beside the flags, since the row's `buttons` are spread into the
    // definition.
    expect(getServiceDef(`GET:/tulan/meeting/send-meeting-call/${id}`)).toMatchObject({
      confirmButtonStyle: 'success',
      cancelButtonStyle: 'danger',
    })
  })
})

/** What these pages delete they ask about themselves, or delete at once. */
const askedByPage = new Set([
  'ActionItem',
  'ActivityPermissionRequirementSpec',
  'ChecklistSpec',
  'Chemical',
  'ImmunizationProgram',
  'Inspection',
  'Intervention',
  'Location',
  'ManagingEntity',
  'Measurement',
  'Metric',
  'MetricBulk',
  'OccupationalDisease',
  'PpeItem',
  'PpeSpec',
  'PsychologicalExam',
  'Question',
  'Risk',
  'Subcontractor',
  'SubcontractorEmployee',
  'SubcontractorJob',
  'SubcontractorMachinery',
  'Vaccination',
  'VideoResource',
  'WorkplacePolicy',
  'Zone',
])

describe('texts of the calls', () => {
  it.each([
    ['en', en.SERVICE_MESSAGES],
    ['tr', tr.SERVICE_MESSAGES],
  ])('include a question for a deletion: %s', (_language, all) => {
    // "deleteZone" without its first six letters is "Zone", the form in which `askedByPage` lists
    // it.
    const deletions = Object.entries(all).filter(
      ([name]) => name.startsWith('delete') && !askedByPage.has(name.slice(6)),
    )
    // A text that is a plain string counts as lacking its question, since it has no `confirmation`
    // of its own.
    expect(deletions.filter(([, texts]) => !Object.hasOwn(Object(texts), 'confirmation'))).toEqual([])
  })
})
