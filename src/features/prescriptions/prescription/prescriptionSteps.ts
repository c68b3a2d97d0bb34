/*
 * Builds the follow-up actions for a prescription from the state of its record: printing, the
 * stock list, sending to the insurer and saving as a template. What is hidden is worked out when
 * the function is called, so a later change of the record shows only after another call. The
 * clicks get the screen or the record itself and work with what it holds by then.
 */
import { openReport, reportAddress } from '@/framework/documents/print/reportFile'
import type { NextStep } from '@/framework/recordScreen'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { attempt } from '@/ui/attempt'
import { sendToInsurer } from './insurance/insurer'
import { canBeSent, type Prescription } from './prescription'
import { maySaveTemplate, saveAsTemplate } from './templates/templates'

/** What usually follows once a prescription is stored. */
export function prescriptionSteps(
  screen: EntityDetail<Prescription>,
): Record<'print' | 'stock' | 'send' | 'keep', NextStep> {
  const { record } = screen
  const isCompleted = record.state === 'COMPLETED'
  // An empty list of items hides both the stock list and sending, since 0 drugs from stock equal 0
  // drugs in all.
  const fromStock = record.items?.filter(({ stockId }) => stockId) ?? []
  return {
    print: {
      name: 'HSE_PRESCRIPTION.ACTIONS.PRINT',
      click: () => openReport(reportAddress('prescription', 'pdf', record._id)),
      hidden: !isCompleted,
    },
    stock: { name: 'STOCK_ITEM.LIST', sref: 'stock-items', module: 'STOCK_ITEM', hidden: !fromStock.length },
    send: {
      name: 'ACTIONS.SEND_ESIGNATURE',
      click: () => attempt(() => sendToInsurer(screen)),
      // What the health unit has given out needs no pharmacy.
      hidden: !isCompleted || fromStock.length === record.items?.length || !canBeSent(record),
    },
    keep: {
      name: 'ACTIONS.SAVE_AS_TEMPLATE',
      click: () => attempt(() => saveAsTemplate(record)),
      hidden: !maySaveTemplate(),
    },
  }
}
