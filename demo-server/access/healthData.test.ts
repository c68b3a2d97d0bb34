// @vitest-environment node
import { expect, test } from 'vitest'
import { entityRegistry } from '../../src/catalog/recordTypes/entityRegistry.ts'
import { isAboutHealth } from '../../src/core/http/calls.ts'
import { recordTypes } from '../records/recordTypes.ts'
import { useServer } from '../testing/testServer.ts'

const server = useServer()

const ofHealth = ['DiagnosisOwningEntity', 'HealthStateOwner', 'SensitiveEmployeeRelatedEntity']
/**
 * Looks in compact JSON for a field name whose value isn't null: "bloodType":"A" counts,
 * "bloodType":null doesn't. An empty or false value counts as well.
 */
const fieldsOfHealth =
  /"\w*(allerg|blood|diagnos|disease|drug|handicap|illness|injur|medic|nursing|patient|pregn|symptom|vaccin)\w*":(?!null)/i

test('no type whose records tell of health is declared as one without', () => {
  const { store } = server.get()
  const inClear = [...recordTypes.keys()].filter((path) => !isAboutHealth(`tulan/${path}`))
  // Without this, an `isAboutHealth` that says yes to everything would leave no path to check, and
  // the test would pass.
  expect(inClear).toContain('zone')
  const wrong = inClear.flatMap((path) => {
    const { interfaces = [] } = entityRegistry.get(recordTypes.get(path)!.className) ?? {}
    const field = fieldsOfHealth.exec(JSON.stringify(store.all(path)))?.[0]
    // A path can fail by its interfaces alone; its entry then ends in "undefined" in place of a
    // field.
    return field || ofHealth.some((name) => interfaces.includes(name)) ? [`${path} ${field}`] : []
  })
  expect(wrong).toEqual([])
})
