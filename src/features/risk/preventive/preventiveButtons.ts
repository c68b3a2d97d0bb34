/*
 * Builds the import and create buttons, which pass `companyId` to the page they open; a caller's
 * `create` replaces the second page.
 */
import { createButton, type HeaderButton, openNewRecord } from '@/framework/listScreen'

/**
 * Shared by both buttons: importing needs the same two rights as creating.
 */
const permission: HeaderButton['permission'] = { allOf: ['PREVENTIVE_CREATE', 'UI_GENERAL_CREATE'] }

/** Above a table of actions. */
export const preventiveButtons = (companyId?: string, create?: () => unknown): HeaderButton[] => [
  {
    label: 'PREVENTIVE.ACTIONS.BATCH_IMPORT',
    icon: 'fa-file-import',
    permission,
    testId: 'import-button',
    click: () => openNewRecord('company.preventive-import', { companyId }),
  },
  createButton({
    label: 'PREVENTIVE.ACTIONS.NEW',
    permission,
    click: create ?? (() => openNewRecord('company.new-preventive', { companyId })),
  }),
]
