/*
 * Checks that templates which arrive late are offered only while the prescription is still being
 * edited and its scope is alive. The mocked query changes the form before it answers, which puts
 * the change between question and answer. Where an offer is expected, the test closes the dialog
 * with the drugs; otherwise the call must end without one.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { page } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { listedDrug, type Prescription } from '../prescription'
import { prescriptionTemplateService } from './prescriptionTemplateService'
import { useTemplates } from './templates'

vi.mock('./TemplateChooser.vue', () => ({ default: {} }))

test.each([
  ['is still being written', true, () => {}],
  ['was saved meanwhile', false, ({ screen }: Form) => (screen.beingEdited = false)],
  ['was left meanwhile', false, ({ scope }: Form) => scope.stop()],
])('templates that come late, when the prescription %s: offered %s', async (_, isOffered, happens) => {
  page.user = { hasPermission: () => true } as unknown as SessionUser
  const screen = reactive({ beingEdited: true, isLoading: false, record: {} as Prescription })
  const scope = effectScope()
  const items = [listedDrug({ _id: 'D', name: 'Aspirin' })]
  vi.spyOn(prescriptionTemplateService, 'queryTemplates').mockImplementation(async () => {
    happens({ screen, scope })
    return [{ _id: 'T', items }]
  })
  // The scope is active during this call, so stopping it reaches what the composable has
  // registered there.
  const offer = scope.run(() => useTemplates(screen as unknown as EntityDetail<Prescription>))!
  // Not awaited here: an offer is settled only once the dialog is closed below, so waiting now
  // would never end.
  const done = offer([{ diagnosisRef: { _id: 'J06' } }])
  if (isOffered) {
    // It waits for a pause of whoever types.
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1), 10_000)
    openDialogs[0]!.close({ items })
  }
  await done
  expect(openDialogs).toHaveLength(0)
  // The copied line equals the original because listedDrug sets none of the fields that copying
  // removes.
  expect(screen.record.items).toEqual(isOffered ? items : undefined)
})

interface Form {
  screen: { beingEdited: boolean }
  scope: { stop(): void }
}
