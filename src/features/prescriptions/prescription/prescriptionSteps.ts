import { openReport, reportAddress } from '@/framework/documents/print/reportFile'
import type { NextStep } from '@/framework/recordScreen'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { attempt } from '@/ui/attempt'
import { sendToInsurer } from './insurer'
import { canBeSent, type Prescription } from './prescription'
import { maySaveTemplate, saveAsTemplate } from './templates'

/** What usually follows once a prescription is stored. */
export function prescriptionSteps(
  screen: EntityDetail<Prescription>,
): Record<'print' | 'send' | 'keep', NextStep> {
  const { record } = screen
  const isCompleted = record.state === 'COMPLETED'
  return {
    print: {
      name: 'HSE_PRESCRIPTION.ACTIONS.PRINT',
      click: () => openReport(reportAddress('prescription', 'pdf', record._id)),
      hidden: !isCompleted,
    },
    send: {
      name: 'ACTIONS.SEND_ESIGNATURE',
      click: () => void attempt(() => sendToInsurer(screen)),
      hidden: !isCompleted || !canBeSent(record),
    },
    keep: {
      name: 'ACTIONS.SAVE_AS_TEMPLATE',
      click: () => void attempt(() => saveAsTemplate(record)),
      hidden: !maySaveTemplate(),
    },
  }
}
