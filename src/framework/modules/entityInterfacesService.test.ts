/*
 * Tests the service that reads the record classes' interfaces from a file, with `fetch` replaced
 * by a stub. The service keeps its answer in module state, so each test imports a fresh copy
 * through `freshService`, and `answer` decides what the next request returns.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const incident = 'com.halvestor.tulan.model.incident.Incident'
const plan = 'com.halvestor.tulan.model.emergencyplan.EmergencyPlan'
const tag = 'com.halvestor.tulan.model.tag.Tag'
/**
 * The last entry has the older form, a bare list of interfaces.
 */
const file = {
  [incident]: { interfaces: ['Entity', 'HistoryOwner'], registry: { restBasePath: 'tulan/incident' } },
  [plan]: { interfaces: ['Entity'], registry: { restBasePath: 'tulan/emergencyPlan' } },
  [tag]: ['Entity', 'AiFeedableOwnableEntity'],
}

const answer = vi.fn<() => Response>()
// Calls `answer` anew for each request, because the body of a `Response` can be read only once.
vi.stubGlobal('fetch', async () => answer())

/**
 * Without the reset, an import would return the module already loaded, with its entries and its
 * finished request.
 */
async function freshService() {
  vi.resetModules()
  return (await import('./entityInterfacesService')).entityInterfacesService
}

// `void` matters: Vitest would take a returned function, which a mock is, for a cleanup and call
// it after the test.
beforeEach(() => void answer.mockReset().mockImplementation(() => Response.json(file)))

test('one request for all who ask, and a new one after a failure', async () => {
  const service = await freshService()
  answer.mockImplementationOnce(() => new Response('', { status: 503 }))
  await expect(service.initialize()).rejects.toThrow('503')
  const [map, same] = await Promise.all([service.initialize(), service.getAllMetadata()])
  expect(map).toBe(same)
  expect(await service.getAllEntityClasses()).toEqual([incident, plan, tag])
  // One failed request and one shared by all later calls.
  expect(answer).toHaveBeenCalledTimes(2)
})

// `getEntityCapabilities` does not wait, so before `initialize` has finished it reports false even
// for a class with history.
test('capabilities are known once the file is there', async () => {
  const service = await freshService()
  expect(service.getEntityCapabilities(incident).supportsHistory).toBe(false)
  await service.initialize()
  expect(service.getEntityCapabilities(incident)).toEqual({
    supportsHistory: true,
    requiresHistoryOnSave: true,
    requiresHistoryOnDelete: true,
    hasAiSuggestion: false,
  })
  expect(service.getEntityCapabilities(tag).hasAiSuggestion).toBe(true)
  expect(service.getEntityCapabilities().supportsHistory).toBe(false)
})

test('entries of the older form and unknown classes', async () => {
  const service = await freshService()
  expect(await service.getMetadata(tag)).toEqual({ interfaces: file[tag], registry: null })
  expect(await service.getRegistry(tag)).toBeNull()
  expect(await service.hasInterface(tag, 'AiFeedableOwnableEntity')).toBe(true)
  expect(await service.getMetadata('Unknown')).toBeNull()
  expect(await service.getInterfaces('Unknown')).toEqual([])
})

// The address must match the path exactly, in its own spelling; "emergency-plan" does not find
// "tulan/emergencyPlan".
test.each([
  ['emergencyPlan', plan],
  ['emergency-plan', undefined],
])('the class at "%s"', async (address, className) => {
  expect(await (await freshService()).getClassByAddress(address)).toBe(className)
})
