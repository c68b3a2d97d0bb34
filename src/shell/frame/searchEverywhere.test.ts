import { beforeEach, expect, test, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { typeInfo } from '@/core/records/typeInfo'
import type { ShownItem } from '@/framework/menu/menuItem'
import { searchEverywhere } from './searchEverywhere'
import type { FoundGroup } from './searchGroups'

const entry = (label: string, href?: string) => ({ key: label, resolved: { label, href } }) as ShownItem
const itemsList = [
  entry('Çalışan listesi', '#/list/employees'),
  entry('Çalışanlar'),
  entry('Olaylar', '#/i'),
  entry('Çalışan listesi', '#/list/employees'),
]
vi.mock('@/framework/menu/topMenuService', () => ({
  topMenuService: {
    get topMenu() {
      return Promise.resolve({ itemsList })
    },
  },
}))

const named = 'com.halvestor.tulan.rest.dto.NamedNameableEntityList'
const unit = 'com.halvestor.tulan.model.managingentity.OrganizationalUnitWithQueryCompanyBucket'
for (const type of ['COMPANY', 'EMPLOYEE']) typeInfo.setTypeInfo(type, { href: type, name: type })
const group = (name: string, _class: string, type = 'EMPLOYEE'): FoundGroup => ({
  _class,
  name,
  entities: [{ _id: name, type }],
})

beforeEach(() => {
  vi.useFakeTimers()
  clearCache()
  searchEverywhere.reset()
})

async function type(text: string): Promise<void> {
  searchEverywhere.type(text)
  await vi.advanceTimersByTimeAsync(500)
}
const shown = () => searchEverywhere.result?.map(({ name, width }) => `${name} ${width}`)

test('starts with the third letter, once the typing stops', async () => {
  const server = testServer(() => ({ body: [] }))
  await type('ça')
  expect(searchEverywhere.result).toBeUndefined()
  searchEverywhere.type('çal')
  expect(searchEverywhere.isSearching).toBe(true)
  await vi.advanceTimersByTimeAsync(499)
  await type('CALIŞ')
  expect(server.seen.map(({ path, body }) => [path, body])).toEqual([
    ['tulan/search-everywhere/query', { text: 'CALIŞ' }],
  ])
  expect(searchEverywhere.result).toMatchObject([{ kind: 'menu', entries: [itemsList[0]] }])
  await type('ca')
  expect(searchEverywhere.result).toBeUndefined()
})

test('shows the groups kind by kind, companies first, and leaves out what is empty or leads nowhere', async () => {
  testServer(() => ({
    body: [
      group('hits', '.NamedElasticSearchResult'),
      group('countries', '.NamedCountryResult'),
      group('units', named, unit),
      { ...group('nobody', named), entities: [] },
      { ...group('nothing', named), entities: null },
      group('MACHINE.MULTIPLE_NAME', named, 'MACHINE'),
      group('Visits', named, 'VISIT'),
      group('videos', '.NamedVideoResult'),
      group('employees', named, 'EMPLOYEE'),
      group('companies', named, 'COMPANY'),
    ],
  }))
  await type('olay')
  expect(shown()).toEqual([
    'SEARCH.PAGES quarter',
    'companies quarter',
    'employees quarter',
    'videos quarter',
    'units half',
    'countries half',
    'hits full',
  ])
})

test('a group whose name has no text is headed by what its records are called', async () => {
  typeInfo.setTypeInfo('gauge', { href: 'gauge', name: 'Gauges' })
  typeInfo.setTypeInfo('reading', { name: 'Readings' })
  const found = ['gauge', 'reading', 'unknown'].map((type) => group('NO_SUCH.MULTIPLE_NAME', named, type))
  testServer(() => ({ body: found }))
  await type('pressure')
  expect(shown()).toEqual(['Gauges quarter'])
})

test('the answer to an earlier text does not replace a later one', async () => {
  const answers: Record<string, number> = { first: 900, second: 100 }
  testServer(async ({ body }) => {
    const { text } = body as { text: string }
    await new Promise((resolve) => setTimeout(resolve, answers[text]))
    return { body: [group(text, named)] }
  })
  await type('first')
  await type('second')
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown()).toEqual(['second quarter'])
})
