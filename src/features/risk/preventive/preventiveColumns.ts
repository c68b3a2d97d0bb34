/*
 * Defines the table columns of an action, from the field each one reads to the renderer that shows
 * it. The list is built anew at each call, so that one option can adapt it to a table inside a
 * company.
 */
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { type Column, column, t } from '@/framework/listScreen'
import { html } from '@/ui/html'
import { riskBandColumn, riskScoreColumn } from '../scoring/scoreColumns'
import type { Preventive } from './preventive'

/**
 * The cell function also answers for uses other than display; those get plain text, or an empty
 * string in place of the markup.
 */
const tagColumn = () =>
  column<Preventive, NamedEntry[] | undefined>(
    'PREVENTIVE.TAG',
    'tags',
    (tags, type) => {
      // A tag without a name shows its `uniqueName`: [{ name: 'A' }, { uniqueName: 'T2' }] gives
      // "A, T2". A missing list and an empty one both end in the fallback below.
      const names = tags?.map(({ name, uniqueName }) => name || uniqueName).join(', ')
      return names || (type === 'display' ? html`<span class="quiet">${t('UNDEFINED')}</span>` : '')
    },
    { module: 'TAG' },
  )

/**
 * Within a company the company column is dropped through `when`.
 */
export const preventiveColumns = ({ withinCompany = false } = {}): Column<Preventive>[] => [
  column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
  column('LIST.GENERAL.NAME', '_id', 'PREVENTIVE', { card: 'title', width: '260px' }),
  column('LIST.GENERAL.STATE', 'state', 'TASKSTATE', { card: 'start' }),
  column('LIST.GENERAL.DUEDATE', 'dueDate', 'SORTDAY', { card: 'end' }),
  riskBandColumn({ module: 'PREVENTIVE_PRIORITIZATION' }),
  riskScoreColumn(),
  column('LIST.GENERAL.ASSIGNEE', 'assigneeRefs', 'ENTITY_RELATION', { card: 'text' }),
  column('COMPANY.RELATED', 'companyRef', 'ENTITY_RELATION', { when: () => !withinCompany }),
  column('LIST.GENERAL.RELATIONSHIP', 'stemmingEntityRefs', 'ENTITY_RELATION_WITH_TYPE'),
  column('LIST.GENERAL.COMPLETIONDATE', 'completionDate', 'SORTDAY'),
  column('CREATION_DATE', 'creationDate', 'SORTDATE', { order: 'desc' }),
  column('LIST.GENERAL.SUPERVISOR', 'supervisingUserRef', 'ENTITY_RELATION'),
  column('LIST.GENERAL.DESCRIPTION', 'description', 'STRING'),
  column('INCIDENT.REPORTER', 'createdByRef', 'ENTITY_RELATION'),
  tagColumn(),
  column('ROOT_CAUSE.IS_REQUIRED', 'rootCauseIsRequired', 'BOOLEAN', { module: 'ROOTCAUSE' }),
]
