/*
 * Checks how labels are translated and cut, which crumbs a record's companies give, and that a
 * trail changes only together with its page. The service and the router are shared by all the
 * tests, so the trail is emptied before each one. The last test goes through real navigations,
 * whose `onEnter` hooks add the crumbs.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { go, registerStates } from '@/framework/router/router'
import { addTexts } from '@/ui/translate'
import { breadcrumbService, type Crumb } from './breadcrumbService'

addTexts('tr', { BREADCRUMB: { HELP: 'Yardım' }, COMPANY: { JOBS: 'Görevler' } })
page.companiesName = 'Tesisler'

/**
 * Read anew on each navigation to `slow`, so a test can put in a promise that it settles itself.
 */
let slow = Promise.resolve()
// `void` keeps the service that each call returns from becoming the result of the hook.
registerStates([
  { name: 'list', url: '/list', onEnter: () => void breadcrumbService.addRootItem('Olaylar', 'list') },
  {
    name: 'list.record',
    url: '/:id?tab',
    params: { tab: { value: null, dynamic: true } },
    onEnter: ({ params }) => void breadcrumbService.addCustomItem('Kayıt', 'list.record', params),
  },
  {
    name: 'broken',
    url: '/broken',
    onEnter: () => void breadcrumbService.addRootItem('Bozuk', 'broken'),
  },
  { name: 'broken.record', url: '/record', resolve: { record: () => Promise.reject(new Error('404')) } },
  {
    name: 'slow',
    url: '/slow',
    resolve: { wait: () => slow },
    onEnter: () => void breadcrumbService.addCompanies(),
  },
])

const labels = () => breadcrumbService.crumbs.map(({ label }) => label)

beforeEach(() => {
  breadcrumbService.reset()
})

test.each([
  ['BREADCRUMB.HELP', 'Yardım'],
  ['COMPANY.JOBS', 'Görevler'],
  ['Sözleşmeler', 'Sözleşmeler'],
  ['ÇELİK A.Ş.', 'ÇELİK A.Ş.'],
  ['', ''],
  [`a${'b'.repeat(199)}`, `a${'b'.repeat(199)}`],
  [`a${'b'.repeat(249)}`, `a${'b'.repeat(199)}...`],
])('"%s" is shown as "%s"', (label, shown) => {
  // `toEqual` passes over the undefined `state` and `params`. A label of 200 characters stays
  // whole; one of 250 is cut to 200 and gets three dots.
  expect(breadcrumbService.addCustomItem(label).crumbs).toEqual([{ label: shown }])
})

const acme = { _id: 'c1', name: 'Acme' }
const companies: Crumb = { label: 'Tesisler', state: 'companies' }
const company: Crumb = { label: 'Acme', state: 'company.main', params: { companyId: 'c1' } }
const list: Crumb = { label: 'Olaylar', state: 'company.list.incidents', params: { companyId: 'c1' } }
const record = (label: string): Crumb => ({ label, state: 'incident', params: { id: 'i1' } })

// The first of several companies counts. An unnamed company loses its own crumb but keeps its
// list, which needs only the id; a missing record adds nothing, not even the companies.
test.each([
  ['of a company', { name: 'Düşme', companyRef: acme }, [companies, company, list, record('Düşme')]],
  [
    'of several',
    { name: 'Düşme', companyRefs: [acme, { _id: 'c2' }] },
    [companies, company, list, record('Düşme')],
  ],
  ['of an unnamed company', { name: 'Düşme', companyRef: { _id: 'c1' } }, [companies, list, record('Düşme')]],
  ['of none, with a title', { title: 'Düşme' }, [companies, record('Düşme')]],
  ['without a name', { companyRef: acme }, [companies, company, list]],
  ['that is missing', undefined, []],
])('the trail of a record %s', (_, entity, trail) => {
  const own = { state: 'incident', params: { id: 'i1' } }
  breadcrumbService.addCompanyRefItem(entity, 'Olaylar', 'company.list.incidents', own)
  expect(breadcrumbService.crumbs).toEqual(trail)
})

test('the trail belongs to the page that is shown', async () => {
  await go('list.record', { id: '7' })
  expect(labels()).toEqual(['Olaylar', 'Kayıt'])
  // `crumbs` is the shown array itself, so this renames the crumb in place.
  breadcrumbService.crumbs.at(-1)!.label = 'Düşme'

  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await go('broken.record')).toBe(false)
  // Only the dynamic `tab` differs from the page shown, so no new trail is begun and the new name
  // stays. 'Bozuk' must not appear, as its navigation failed.
  await go('list.record', { id: '7', tab: 'files' })
  expect(labels()).toEqual(['Olaylar', 'Düşme'])

  let arrive = () => {}
  slow = new Promise((resolve) => (arrive = resolve))
  const overtaken = go('slow')
  // `list` is already entered and only its child is entered again for the new id, so the trail
  // holds 'Kayıt' alone.
  await go('list.record', { id: '8' })
  // The slow page is let go only after the other one has opened, and must not replace its trail.
  arrive()
  await overtaken
  expect(labels()).toEqual(['Kayıt'])
})
