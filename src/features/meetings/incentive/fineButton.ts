import { page } from '@/core/page'
import type { TulanRecord } from '@/core/records/types'
import { createButton, type HeaderButton } from '@/framework/table/headerButtons'
import { attempt } from '@/ui/attempt'

export const isRepresentative = (): boolean => !!page.user?.hasRole('SUBCONTRACTOR_REPRESENTATIVE')

/** Makes a fine in a dialog, and calls `after` once it is stored. A firm can be chosen only by those who may list them. */
export const fineButton = (after: () => unknown, firm?: TulanRecord): HeaderButton =>
  createButton({
    label: 'INCENTIVE.ACTIONS.NEW_FINE',
    permission: firm ? 'INCENTIVE_CREATE' : { allOf: ['INCENTIVE_CREATE', 'SUBCONTRACTOR_LIST'] },
    when: () => !isRepresentative(),
    // The button is free again while the dialog is open.
    click: () =>
      void attempt(async () => {
        const { openNewFine } = await import('./newIncentive')
        if (await openNewFine(firm)) await after()
      }),
  })
