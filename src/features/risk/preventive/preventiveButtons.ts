import { createButton, type HeaderButton, openNewRecord } from '@/framework/listScreen'

/** Above a table of actions. */
export const preventiveButtons = (companyId?: string, create?: () => unknown): HeaderButton[] => [
  {
    label: 'PREVENTIVE.ACTIONS.BATCH_IMPORT',
    icon: 'fa-file-import',
    permission: 'PREVENTIVE_CREATE',
    testId: 'import-button',
    click: () => openNewRecord('company.preventive-import', { companyId }),
  },
  createButton({
    label: 'PREVENTIVE.ACTIONS.NEW',
    permission: 'PREVENTIVE_CREATE',
    click: create ?? (() => openNewRecord('company.new-preventive', { companyId })),
  }),
]
