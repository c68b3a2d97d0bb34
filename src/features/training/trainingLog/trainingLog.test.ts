/*
 * Registers the training log module, mounts the general record table for its record class and
 * checks the links and topic lines that come out. Texts, module and user are set up before
 * mounting, because the cells are rendered with them. One list of expected lines serves both the
 * rendered cell and the plain text of `topicLines`.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { registerModules } from '@/framework/declaration/registerModules'
import RecordTable from '@/framework/lists/RecordTable.vue'
import { textOf } from '@/ui/html'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import trainingLog from './module'
import { type TrainingLog, topicLines } from './trainingLog'

test('a log links to its session and names each topic', async () => {
  sharedConstants.setConstants('en', 'en-GB')
  await useRealTexts('en')
  registerModules({ trainingLog })
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  page.user.hasPermission = () => true

  // The first log has no title and takes the name of its `specRef`, the second has neither, and
  // the third has no session to link to. One topic lasts 0 minutes and one has no category.
  const rows: TrainingLog[] = [
    {
      _id: '1',
      creatingEntityRef: { _id: 's1', name: 'TRA-1' },
      specRef: { _id: 'a', name: 'Fire' },
      durationInMinutes: 45,
      specCategoryDurations: [
        { categoryRef: { _id: 'A.1', name: 'Extinguishers' }, duration: 45 },
        { categoryRef: { _id: 'A.2', name: 'Exits' }, duration: 0 },
        { duration: 5 },
      ],
    },
    { _id: '2', creatingEntityRef: { _id: 's2' } },
    { _id: '3', title: 'By hand' },
  ]
  const recordClass = 'com.halvestor.tulan.model.training.log.TrainingLog'
  const table = mount(RecordTable, { props: { recordClass, rows }, global: { plugins: [vuetify, texts] } })
  const links = () => table.findAll('td a').map((link) => [link.attributes('href'), link.text()])
  // The list component comes from a dynamic import, so the links are polled for.
  await vi.waitFor(
    () =>
      expect(links()).toEqual([
        ['#/training/s1', 'Fire'],
        ['#/training/s2', 'Not specified'],
      ]),
    { timeout: 20_000 },
  )
  const topics = table
    .findAll('tbody tr')[0]!
    .findAll('td > div, td div div')
    .map((line) => line.text())
  const lines = ['A.1 - Extinguishers (45 min)', 'A.2 - Exits', '(5 min)']
  // Other elements of the row may match the selector as well, so the lines need only be among
  // them.
  expect(topics).toEqual(expect.arrayContaining(lines))
  expect(textOf(topicLines(rows[0]!.specCategoryDurations))).toBe(lines.join('\n'))
}, 60_000)
