import { riskBandColumn, riskScoreColumn } from '@/features/risk'
import { type Column, column, createButton, go, type HeaderButton, page } from '@/framework/listScreen'
import { useState } from '@/framework/router/router'
import type { Ncr } from './ncr'

export function ncrColumns({ hideChannelInfo = false } = {}): Column<Ncr>[] {
  const staffOnly = { when: () => !page.user?.isEmployeeUser() }
  const ofChannel = { module: 'VELSHARE', when: () => staffOnly.when() && !hideChannelInfo } as const
  return [
    column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
    column('LIST.GENERAL.NAME', '_id', 'NONCONFORMITY', { card: 'title' }),
    column('LIST.GENERAL.TYPE', 'ncrType', 'NCR_TYPE', { card: 'text' }),
    column('LIST.GENERAL.STATE', 'state', 'NCRSTATE', { card: 'start' }),
    riskScoreColumn(),
    riskBandColumn({ card: 'start' }),
    column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
    column('COMPANY.RELATED', 'companyRef', 'ENTITY_RELATION', staffOnly),
    column('DEPARTMENT.NAME', 'departmentRef', 'ENTITY_RELATION', staffOnly),
    column('LOCATION.NAME', 'locationRef', 'ENTITY_RELATION', { module: 'LOCATION' }),
    column('ZONE.NAME_SHORT', 'zoneRefs', 'ENTITY_RELATION', { module: 'ZONE' }),
    column('FORMS.REPORTED_BY', 'reportedByRef', 'ENTITY_RELATION', staffOnly),
    column('LIST.GENERAL.SUPERVISOR', 'supervisingUserRef', 'ENTITY_RELATION', staffOnly),
    column('LIST.GENERAL.RELATIONSHIP', 'stemmingEntityRefs', 'ENTITY_RELATION'),
    column('LIST.GENERAL.CHANNEL', 'channel', 'CHANNEL', ofChannel),
    column('LIST.GENERAL.ORIGIN', 'origin', 'ORIGIN', ofChannel),
    column('FORMS.FINDING_DATE', 'findingDate', 'SORTDATE', { card: 'end', order: 'desc' }),
    column('ROOT_CAUSE.IS_REQUIRED', 'rootCauseIsRequired', 'YESNO', { module: 'ROOTCAUSE' }),
  ]
}

interface NewRecordTarget {
  /** Counts where no company's page is open. */
  companyId?: string
  entityReferences?: object
  addNewNcr?: () => unknown
}

/** The buttons that make findings: in a set, one alone, or from a spreadsheet. */
export function ncrButtons({ companyId, entityReferences, addNewNcr }: NewRecordTarget = {}): HeaderButton[] {
  const company = () => ({ companyId: useState().params.companyId ?? companyId })
  return [
    {
      label: 'NCR_SET.ACTIONS.NEW',
      permission: 'NCRSET_CREATE',
      module: 'NCRSET',
      click: () => go('company.new-ncr-set', { ...company(), entityReferences }),
    },
    createButton({
      label: 'NCR.ACTIONS.NEW',
      permission: 'NCR_CREATE',
      click: addNewNcr ?? (() => go('company.newNcr', { ...company(), entityReferences })),
    }),
    {
      label: 'NCR.ACTIONS.BATCH_IMPORT',
      permission: 'NCR_CREATE',
      icon: 'fa-file-import',
      click: () => go('company.non-conformity-import', company()),
    },
  ]
}
