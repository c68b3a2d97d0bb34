import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import { riskScoreColumn } from '../scoring/scoreColumns'
import { contextOf, type Risk } from './risk'

const links = rendererService.Renderer('ENTITY_RELATION')
const band = rendererService.Renderer('RISK_BAND')
const wrapping = (pixels: number) => ({ wraps: true, width: `${pixels}px` })
const title = 'LIST.GENERAL.ACTIVE_RISK_SCORE'

export const riskColumns = (isOfOneCompany = false): Column<Risk>[] => [
  column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
  column('LIST.GENERAL.NAME', '_id', 'RISK', { card: 'title', ...wrapping(150) }),
  column('RISK.POTENTIAL_HARM', 'potentialHarm', 'STRING', { card: 'text', ...wrapping(145) }),
  column('LIST.GENERAL.DESCRIPTION', 'definition', 'STRING', wrapping(155)),
  column('COMPANY.LABEL', 'companyRef', 'COMPANY', {
    when: () => !isOfOneCompany,
    exported: true,
    ...wrapping(130),
  }),
  column('LIST.GENERAL.STATE', 'state', 'RISK_STATE', { card: 'start' }),
  column<Risk>(
    'LIST.GENERAL.CONTEXT',
    'zoneRefs',
    (_zones, type, risk) => links(contextOf(risk), type),
    wrapping(isOfOneCompany ? 220 : 170),
  ),
  riskScoreColumn({ title, path: 'activeScore' }),
  column<Risk>(
    title,
    'currentRiskScoring',
    (current, type, { activeScore = current }) => band(type === 'sort' ? activeScore : current, type),
    { card: 'end', order: 'desc', keptInSight: true, ...wrapping(100) },
  ),
  column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  column('CREATION_DATE', 'creationDate', 'SORTDATE'),
]
