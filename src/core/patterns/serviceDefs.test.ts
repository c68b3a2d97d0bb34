import { describe, expect, it } from 'vitest'
import en from './texts/en.json'
import tr from './texts/tr.json'
import { getServiceDef, rowsByShape, serviceDefs } from './serviceDefs'

const id = '5f2a9c81d4b07e63a1c9f0e2'

/** Request keys that a pattern matches, made from its own text. */
function sampleKeys({ source }: RegExp): string[] {
  const text = source.slice(1, -1).replaceAll('\\/', '/').replace('-?', '-')
  const withoutExclusion = text.replace(/\(\?!.+?\)/, '')
  const methods = /^\((\w+)\|(\w+)\)(.*)/.exec(withoutExclusion)
  const keys = methods ? [methods[1]! + methods[3], methods[2]! + methods[3]] : [withoutExclusion]
  return keys.flatMap((key) =>
    [id, `${id}/complete`, `action/${id}`].map((any) =>
      key
        .replaceAll(/\.[*+]/g, any)
        .replace('.{24}', id)
        .replace('\\w+', 'entity_1'),
    ),
  )
}

describe('request patterns', () => {
  it('are complete', () => {
    const counts = Object.entries(rowsByShape).map(([shape, rows]) => [shape, rows.length])
    expect(Object.fromEntries(counts)).toEqual({
      'DELETE:/tulan/<path>/<any>': 56,
      'POST:/tulan/<path>': 42,
      '(POST|PUT):/tulan/<path>': 33,
      'DELETE:/tulan/<path>/<id>': 22,
      'GET:/tulan/<path>/<id>': 11,
      '(GET|POST):/tulan/<path>/query': 9,
      'PUT:/tulan/<path>': 8,
      '(GET|POST):/tulan/<path>': 6,
      'GET:/tulan/<path>/<any>': 2,
      'POST:/tulan/<path>/<id>': 2,
      'GET:/tulan/<path>': 1,
      '(GET|POST):/tulan/<path>/<id>': 1,
      'PUT:/tulan/<path>/<any>': 1,
      'POST:/tulan/<path>/<any>': 1,
      '(GET|POST):/tulan/<path>/<any>': 1,
      '<path>': 40,
    })
    expect(new Set(serviceDefs.map((row) => row.name)).size).toBe(236)
  })

  it('never match the same key twice', () => {
    const matches = (key: string) => serviceDefs.filter((row) => row.pattern.test(key)).map((row) => row.name)
    for (const { name, pattern } of serviceDefs)
      for (const key of sampleKeys(pattern)) expect(matches(key), key).toEqual([name])
  })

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
    expect(getServiceDef('POST:/tulan/scheduleable')).toMatchObject({ pop: true, dataWaiting: false })
    expect(getServiceDef(`GET:/tulan/meeting/send-meeting-call/${id}`)).toMatchObject({
      confirmButtonStyle: 'success',
      cancelButtonStyle: 'danger',
    })
  })
})

describe('texts of the calls', () => {
  it.each([
    ['en', en.SERVICE_MESSAGES],
    ['tr', tr.SERVICE_MESSAGES],
  ])('belong to a pattern and are complete: %s', (_language, messages) => {
    const names = new Set(['SERVER', ...serviceDefs.map((row) => row.name)])
    expect(Object.keys(messages).filter((name) => !names.has(name))).toEqual([])
    const count = (kind: string) => Object.values(messages).filter((texts) => kind in texts).length
    // Without its confirmation a record would be deleted unasked.
    expect([count('confirmation'), count('success'), count('failure')]).toEqual([50, 104, 3])
  })
})
