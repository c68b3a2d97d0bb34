/*
 * Describes the table of findings and the header buttons above it. Both functions return plain
 * descriptions, and the list framework decides from their `module`, `when` and `permission`
 * entries what appears. The conditions are functions that read `page.user` when they are called,
 * so they follow the user of that moment and not the one at import. The flags and targets passed
 * in adapt the same list to the place where it is shown.
 */
import { riskBandColumn, riskScoreColumn } from '@/features/risk'
import {
  type Column,
  column,
  createButton,
  type HeaderButton,
  openNewRecord,
  page,
} from '@/framework/listScreen'
import { orElseByCreation } from '@/framework/table/columns'
import type { Ncr } from './ncr'

export function ncrColumns({ hideChannelInfo = false, withinCompany = false } = {}): Column<Ncr>[] {
  // Without a loaded user the call gives undefined, so the condition is true and these columns
  // count as shown.
  const staffOnly = { when: () => !page.user?.isEmployeeUser() }
  // The `when` here replaces that of `staffOnly`, so it has to call it, or employees would get the
  // channel columns.
  const ofChannel = { module: 'VELSHARE', when: () => staffOnly.when() && !hideChannelInfo } as const
  return [
    column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
    column('LIST.GENERAL.NAME', '_id', 'NONCONFORMITY', { card: 'title' }),
    column('LIST.GENERAL.TYPE', 'ncrType', 'NCR_TYPE', { card: 'text' }),
    column('LIST.GENERAL.STATE', 'state', 'NCRSTATE', { card: 'start' }),
    riskScoreColumn(),
    riskBandColumn({ card: 'start' }),
    column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
    column('COMPANY.RELATED', 'companyRef', 'ENTITY_RELATION', {
      card: 'text',
      when: () => staffOnly.when() && !withinCompany,
    }),
    column('DEPARTMENT.NAME', 'departmentRef', 'ENTITY_RELATION', staffOnly),
    column('LOCATION.NAME', 'locationRef', 'ENTITY_RELATION', { module: 'LOCATION' }),
    column('ZONE.NAME_SHORT', 'zoneRefs', 'ENTITY_RELATION', { module: 'ZONE' }),
    column('FORMS.REPORTED_BY', 'reportedByRef', 'ENTITY_RELATION', staffOnly),
    column('LIST.GENERAL.SUPERVISOR', 'supervisingUserRef', 'ENTITY_RELATION', staffOnly),
    column('LIST.GENERAL.RELATIONSHIP', 'stemmingEntityRefs', 'ENTITY_RELATION'),
    column('LIST.GENERAL.CHANNEL', 'channel', 'CHANNEL', ofChannel),
    column('LIST.GENERAL.ORIGIN', 'origin', 'ORIGIN', ofChannel),
    orElseByCreation(
      column('FORMS.FINDING_DATE', 'findingDate', 'SORTDATE', {
        card: 'end',
        order: 'desc',
        keptInSight: true,
      }),
    ),
    column('ROOT_CAUSE.IS_REQUIRED', 'rootCauseIsRequired', 'YESNO', { module: 'ROOTCAUSE' }),
  ]
}

interface NewRecordTarget {
  /** Of the new findings; that of the page unless given. */
  companyId?: string
  entityReferences?: object
  /**
   * Replaces the navigation of the middle button alone; the set and the import still open their
   * own pages.
   */
  addNewNcr?: () => unknown
}

/** The buttons that make findings: in a set, one alone, or from a spreadsheet. */
export function ncrButtons({ companyId, entityReferences, addNewNcr }: NewRecordTarget = {}): HeaderButton[] {
  return [
    {
      label: 'NCR_SET.ACTIONS.NEW',
      permission: 'NCRSET_CREATE',
      module: 'NCRSET',
      click: () => openNewRecord('company.new-ncr-set', { companyId, entityReferences }),
    },
    createButton({
      label: 'NCR.ACTIONS.NEW',
      permission: 'NCR_CREATE',
      click: addNewNcr ?? (() => openNewRecord('company.newNcr', { companyId, entityReferences })),
    }),
    {
      label: 'NCR.ACTIONS.BATCH_IMPORT',
      permission: 'NCR_CREATE',
      icon: 'fa-file-import',
      // The import is given the company but not `entityReferences`, unlike the other two buttons.
      click: () => openNewRecord('company.non-conformity-import', { companyId }),
    },
  ]
}
