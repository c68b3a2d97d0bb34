// @vitest-environment node
import writeSheet from 'write-excel-file/universal'
import { expect, test } from 'vitest'
import { companyId } from '../../seed/companies.ts'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

/**
 * The part of the upload's answer that the test looks at.
 */
interface Missing {
  errors: object[]
  companiesInSystemButNotExcel: StoredRecord[]
  jobsInSystemButNotExcel: (StoredRecord & { jobOwningEntity: { _id: string } })[]
}

// The sheet holds one row: the metal company with a code that cannot be read. The row fails, yet
// the company was named, so neither it nor its jobs may be listed as missing.
test('a company whose row has a mistake does not count as missing from the sheet', async () => {
  const { url, store } = server.get()
  const { cookie } = await server.signIn('admin')
  const nameOf = (company: string) => store.get('company', companyId(company))!.name as string
  // The position in this list is the column in the sheet, so the order must match the cells
  // written below.
  const names = ['companyName', 'companySgkNo', 'companyNaceCode']
  const conf = {
    fields: names.map((fieldName, index) => ({ fieldName, name: fieldName, index })),
    sheets: [0],
    dataStartIndex: 0,
    dataEndIndex: -1,
  }
  const form = new FormData()
  form.append('conf', JSON.stringify(conf))
  // Turns on the preference under which companies absent from the sheet would be archived, where a
  // wrong entry would do harm.
  form.append('userPreferences', JSON.stringify({ archiveCompaniesIfNotInExcel: true }))
  form.append('file', new File([await writeSheet([[nameOf('metal'), '1', 'no code']]).toBlob()], 'a.xlsx'))
  const answer = await fetch(`${url}/rest/tulan/job/import/upload`, {
    method: 'POST',
    headers: { cookie },
    body: form,
  })
  const { errors, companiesInSystemButNotExcel, jobsInSystemButNotExcel } = (await answer.json()) as Missing
  // Makes sure that the row really failed; otherwise the checks below would prove nothing about
  // mistakes.
  expect(errors).toHaveLength(1)
  const missing = companiesInSystemButNotExcel.map(({ name }) => name)
  // The food company is not in the sheet at all. Its presence shows that the lists are filled, so
  // that the absence of metal means something.
  expect(missing).toContain(nameOf('food'))
  expect(missing).not.toContain(nameOf('metal'))
  const owners = jobsInSystemButNotExcel.map(({ jobOwningEntity }) => jobOwningEntity._id)
  expect(owners).toContain(companyId('food'))
  expect(owners).not.toContain(companyId('metal'))
})
