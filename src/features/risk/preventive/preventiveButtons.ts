import { createButton, go, type HeaderButton } from '@/framework/listScreen'

/** Above a table of actions. Without a company, the pages that they open ask for one. */
export const preventiveButtons = (companyId?: string, create?: () => unknown): HeaderButton[] => {
  const params = companyId ? { companyId } : undefined
  return [
    {
      label: 'PREVENTIVE.ACTIONS.BATCH_IMPORT',
      icon: 'fa-file-import',
      permission: 'PREVENTIVE_CREATE',
      testId: 'import-button',
      click: () => go('company.preventive-import', params),
    },
    createButton({
      label: 'PREVENTIVE.ACTIONS.NEW',
      permission: 'PREVENTIVE_CREATE',
      click: create ?? (() => go('company.new-preventive', params)),
    }),
  ]
}
