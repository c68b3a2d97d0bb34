import { tenantWord } from '@/core/tenants/tenantWords'
import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import { t } from '@/ui/translate'
import { riskBandColumn, riskScoreColumn } from '../scoring/scoreColumns'
import { contextOf, type Risk } from './risk'

const links = rendererService.Renderer('ENTITY_RELATION')
const narrow = { wraps: true, width: '160px' }
const title = 'LIST.GENERAL.ACTIVE_RISK_SCORE'

export const riskColumns = (isOfOneCompany = false): Column<Risk>[] => [
  column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
  column('LIST.GENERAL.NAME', '_id', 'RISK', { card: 'title' }),
  column('RISK.POTENTIAL_HARM', 'potentialHarm', 'STRING', { card: 'text', ...narrow }),
  column('LIST.GENERAL.DESCRIPTION', 'definition', 'STRING', narrow),
  column(t('COMPANY.LABEL', { company: tenantWord('COMPANY') }), 'companyRef', 'COMPANY', {
    when: () => !isOfOneCompany,
    exported: true,
  }),
  column('LIST.GENERAL.STATE', 'state', 'RISK_STATE', { card: 'start' }),
  column<Risk>(
    'LIST.GENERAL.CONTEXT',
    'zoneRefs',
    (_zones, type, risk) => links(contextOf(risk), type),
    narrow,
  ),
  riskScoreColumn({ title, path: 'activeScore' }),
  riskBandColumn({ title, path: 'currentRiskScoring', card: 'end' }),
  column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  column('CREATION_DATE', 'creationDate', 'SORTDATE'),
]
