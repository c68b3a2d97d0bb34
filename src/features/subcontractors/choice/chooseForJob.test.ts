/*
 * Drives the choice of employees through the real dialog in the DOM, against a stubbed server and
 * a page whose `change` is a mock. The server gives three candidates and tells that only Bo has
 * all documents. `openDialogs` is emptied after each test, but `candidatesStatus` stays at 500
 * once the last test has set it, so a test that needs candidates has to stand before that one.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import DialogHost from '@/ui/dialogs/DialogHost.vue'
import '@/ui/dialogs/FormDialog.vue'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { JobPage } from '../job/jobPage'
import type { SubcontractorJob } from '../job/subcontractorJob'
import { chooseEmployees } from './chooseForJob'

// Missing in the test's DOM.
vi.stubGlobal('visualViewport', new EventTarget())
enableAutoUnmount(afterEach)
beforeAll(() => useRealTexts('en'))
afterEach(() => openDialogs.splice(0))

const ref = (_id: string) => ({ _id, name: _id, type: 'EMPLOYEE' })
const employee = (name: string) => ({
  _id: name,
  name,
  _class: 'com.halvestor.tulan.model.employee.SubcontractorEmployee',
})
let candidatesStatus = 200
const server = testServer(({ path }) =>
  path.endsWith('/query')
    ? { status: candidatesStatus, body: { list: ['Ada', 'Bo', 'Cem'].map(employee) } }
    : { body: { Ada: false, Bo: true, Cem: false } },
)

/** A page whose first save fails, and whose job somebody else changes meanwhile. */
function jobPage() {
  const job: SubcontractorJob = {
    _id: 'j',
    subcontractorRef: ref('f'),
    relatedEmployeeRefs: [ref('Ada'), ref('Banned')],
  }
  let saved: SubcontractorJob | undefined
  const change = vi.fn(async (apply: (newest: SubcontractorJob) => unknown) => {
    // Each call starts from a fresh copy in which Dana has joined, so a retry can't build on what
    // a failed one wrote.
    const newest = { ...job, relatedEmployeeRefs: [ref('Ada'), ref('Banned'), ref('Dana')] }
    apply(newest)
    // A mock records its call before it runs, so the length is 1 during the first call. The throw
    // comes after `apply`, yet `saved` stays unset.
    if (change.mock.calls.length === 1) throw Object.assign(new Error('Not stored'), { _ignorable: true })
    return (saved = newest)
  })
  return { page: { job, change } as unknown as JobPage, job, change, saved: () => saved }
}

const rows = () => [...document.querySelectorAll<HTMLElement>('.job-choice label')]
const save = () => document.querySelector<HTMLButtonElement>('.modal-dialog__actions button[type=submit]')!

test('what was ticked is stored with the newest job, also after a save that failed', async () => {
  mount(DialogHost, { attachTo: document.body, global: { plugins: [vuetify, texts] } })
  const { page, job, change, saved } = jobPage()
  const chosen = chooseEmployees(page)
  // Bo leads as the only one with all documents. Banned is on the job but not among the
  // candidates, so there is no row for that one.
  await vi.waitFor(() => expect(rows().map((row) => row.textContent)).toEqual(['Bo', 'Ada', 'Cem']))
  expect(document.querySelector('.job-choice')!.textContent).toContain('off the job once you save: Banned')
  expect(server.seen[0]!.body).toMatchObject({
    subcontractorIds: ['f'],
    excludedProhibitionStates: ['PROHIBITED'],
  })
  rows()[0]!.click()
  await vi.waitFor(() => expect(save().disabled).toBe(false))
  save().click()
  await vi.waitFor(() => expect(change).toHaveBeenCalledTimes(1))
  expect(job.relatedEmployeeRefs).toHaveLength(2)
  // Clicks again on each try, until a click leads to the second save.
  await vi.waitFor(() => {
    save().click()
    expect(change).toHaveBeenCalledTimes(2)
  })
  await chosen
  // Ada and Bo were ticked, Banned is dropped for not being among the chosen, and Dana is kept as
  // added meanwhile.
  expect(saved()!.relatedEmployeeRefs!.map(({ _id }) => _id)).toEqual(['Ada', 'Bo', 'Dana'])
})

test('who has been banned since leaves the job with Save, not by opening', async () => {
  clearCache()
  mount(DialogHost, { attachTo: document.body, global: { plugins: [vuetify, texts] } })
  const { page, change } = jobPage()
  // Replaces the failing implementation, so nothing calls the change that is handed over; the test
  // applies it by hand below.
  change.mockResolvedValue(jobPage().job as never)
  const chosen = chooseEmployees(page)
  await vi.waitFor(() => expect(rows()).toHaveLength(3))
  expect(change).not.toHaveBeenCalled()
  await vi.waitFor(() => {
    save().click()
    expect(openDialogs).toHaveLength(0)
  })
  await chosen
  // Without Dana here, only the removal of Banned can alter the list.
  const newest: SubcontractorJob = { relatedEmployeeRefs: [ref('Ada'), ref('Banned')] }
  change.mock.calls[0]![0](newest)
  expect(newest.relatedEmployeeRefs!.map(({ _id }) => _id)).toEqual(['Ada'])
})

test('without the candidates nothing opens, so that nothing is lost', async () => {
  clearCache()
  candidatesStatus = 500
  await expect(chooseEmployees(jobPage().page)).rejects.toThrow()
  expect(openDialogs).toHaveLength(0)
})
