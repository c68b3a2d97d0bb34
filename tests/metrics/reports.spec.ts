/*
 * Writes a report specification in the block editor, changes it, and then looks at a report made
 * from another one. Much of the test is about what saving must leave alone: blocks the editor
 * doesn't know, the text of a link, and the metrics of a specification without a document. To get
 * such records it puts them straight into the demo store and opens their pages afterwards. The end
 * checks how a finished report tells of missing values and how it leaves the archive.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a report is written once, and shows what is missing in each period', async ({ page, server }) => {
  const { store } = server
  const specNamed = (name: string) => store.all('metric-report-spec').find((spec) => spec.name === name)!
  // Saves an existing specification, which asks for a reason, unlike the first save of a new one.
  // Waiting for the Edit button makes sure that the form has closed before the caller reads the
  // store.
  const saveChange = async () => {
    await button(page, 'Save').click()
    const dialog = page.getByRole('dialog', { name: 'What are you changing, and why?' })
    await dialog.getByRole('textbox').fill('As the board decided')
    await dialog.getByRole('button', { name: 'Save' }).click()
    await expect(button(page, 'Edit')).toBeVisible()
  }

  await signIn(page, 'admin')
  await page.goto('/main#/list/metric-report-specs')
  await button(page, 'New report specification').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Accident rates')
  await page.getByRole('combobox', { name: 'Companies in scope' }).click()
  await page.getByRole('option', { name: 'Bütün işyerleri' }).click()
  await page.keyboard.press('Escape')
  await button(page, 'Text').click()
  // Nothing is clicked before typing, so the new text block must have taken the focus by itself.
  await page.keyboard.type('Every month we look at our accidents.')
  await button(page, 'Metric').click()
  await page.getByRole('combobox', { name: 'Metrics' }).fill('lost-time incident freq')
  await page.getByRole('option', { name: 'Lost-time incident frequency' }).click()
  await page.getByRole('textbox', { name: 'Lost-time incident frequency' }).fill('0.5')
  await button(page, 'Save').click()
  await expect(page.getByText('The report specification has been saved')).toBeVisible()

  const metric = { _id: 'lost_time_incident_frequency_total', target: 0.5 }
  // One metric is chosen, and the two it is calculated from are stored beside it as dependencies.
  // The target typed as text becomes the number 0.5, in the specification's own list and in the
  // block alike. Arrays are compared by length too, so a third block would fail the test.
  expect(specNamed('Accident rates')).toMatchObject({
    metricSpecRefs: [metric],
    dependentOnMetricSpecRefs: [{ _id: 'lost_time_incident_count' }, { _id: 'worked_hours' }],
    reportContent: {
      blocks: [
        { type: 'paragraph', data: { text: 'Every month we look at our accidents.' } },
        { type: 'metricSpec', data: { metricSpecRefs: [metric], displayType: 'TABLE' } },
      ],
    },
  })

  await button(page, 'Preview').click()
  const preview = page.getByRole('dialog', { name: 'Preview' })
  await expect(preview.getByText('Every month we look at our accidents.')).toBeVisible()
  // The digit after the name means that the preview shows a figure and not an empty cell.
  await expect(preview.getByRole('row', { name: /^Lost-time incident frequency \d/ })).toBeVisible()
  await preview.getByRole('button', { name: 'Close' }).last().click()
  await expect(preview).toHaveCount(0)

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Lost-time incident frequency' }).fill('')
  await saveChange()
  // Emptying the field must remove the target but leave the metric, so exactly one reference is
  // expected, without 0.5.
  expect(specNamed('Accident rates').metricSpecRefs).toEqual([expect.not.objectContaining({ target: 0.5 })])

  const name = 'Aylık İSG ve çevre raporu'
  const sample = specNamed(name)
  const content = sample.reportContent as { blocks: object[] }
  // It would press a button of the page.
  const hostile = '<a href="javascript:alert(1)" data-save-button>Look here</a>'
  // Adds a field and a block type that the page's own buttons above don't make, in front of the
  // usual blocks, to see whether they come back from a save.
  const withUnknown = {
    ...content,
    time: 1,
    blocks: [
      { type: 'chart', data: { of: ['a'] } },
      { type: 'paragraph', data: { text: hostile } },
      ...content.blocks,
    ],
  }
  store.put('metric-report-spec', { ...sample, reportContent: withUnknown })
  await page.goto(`/main#/metric-report-spec/${sample._id}`)
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible()
  await button(page, 'Edit').click()
  // In the editor the link has lost its address and its data attribute. The stored text is another
  // matter and is compared further down.
  expect(await page.getByText('Look here').evaluate(({ outerHTML }) => outerHTML)).toBe('<a>Look here</a>')
  await page.getByRole('textbox', { name: 'Description' }).fill('For the board')
  await saveChange()
  expect(specNamed(name)).toMatchObject({
    description: 'For the board',
    metricSpecRefs: sample.metricSpecRefs,
  })
  // Just the description was edited, so the whole document must be as it was put in, with the
  // 'chart' block, the time and the link's full markup.
  expect(specNamed(name).reportContent).toEqual(withUnknown)

  // An older specification has its metrics, but no document.
  const { reportContent: _none, ...bare } = sample
  const old = store.put('metric-report-spec', { ...bare, _id: 'd'.repeat(24), name: 'Without a document' })
  await page.goto(`/main#/metric-report-spec/${old._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Description' }).fill('For the auditors')
  await saveChange()
  // With no blocks to gather metrics from, saving must keep the list the record already had
  // instead of emptying it.
  expect(specNamed('Without a document')).toMatchObject({
    description: 'For the auditors',
    metricSpecRefs: sample.metricSpecRefs,
  })
  await page.goto(`/main#/metric-report-spec/${sample._id}`)

  // Reports are listed under the specification's name, followed by a comma and more text, and
  // there may be several.
  await page
    .getByRole('link', { name: new RegExp(`^${name}, `) })
    .first()
    .click()
  // A company that lacks everything gets one row for all metrics, while the energy row below names
  // a single metric and the place that lacks it.
  await expect(page.getByRole('row', { name: 'Kuzgun Nakliyat Çorlu All metrics' })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Severity rate' })).toBeVisible()
  await expect(page.getByRole('row', { name: /^Energy consumption \(kWh\) Kocaeli/ })).toBeVisible()
  // A finished report can be read but not edited, even by the administrator.
  await expect(button(page, 'Edit')).toHaveCount(0)

  const [archived] = store.all('metric-report')
  // The report is archived in the store before its page is opened, so that the page loads it in
  // that state.
  store.put('metric-report', { ...archived!, archived: true })
  await page.goto(`/main#/metric-report/${archived!._id}`)
  await button(page, 'Take out of the archive').click()
  await expect(page.getByText('This record is archived.')).toHaveCount(0)
  expect(store.get('metric-report', archived!._id)).toMatchObject({ archived: false })
})
