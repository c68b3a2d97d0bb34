/*
 * Defines the columns of a risk list. Most show the field they name, but the context and the
 * active score are worked out from the whole risk.
 */
import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import { riskScoreColumn } from '../scoring/scoreColumns'
import { contextOf, type Risk } from './risk'

/**
 * These renderers are called directly, because their columns first choose which value to show.
 */
const links = rendererService.Renderer('ENTITY_RELATION')
const band = rendererService.Renderer('RISK_BAND')

/**
 * The context column is bound to `zoneRefs` but links to whatever `contextOf` finds. The active
 * score column shows `currentRiskScoring` and sorts by `activeScore`, falling back to the shown
 * score only where `activeScore` is undefined.
 */
export const riskColumns = (isOfOneCompany = false): Column<Risk>[] => [
  column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
  column('LIST.GENERAL.NAME', '_id', 'RISK', { card: 'title' }),
  column('RISK.POTENTIAL_HARM', 'potentialHarm', 'STRING', { card: 'text' }),
  column('LIST.GENERAL.DESCRIPTION', 'definition', 'STRING'),
  column('COMPANY.LABEL', 'companyRef', 'COMPANY', {
    // In a list of one company this column would repeat the same name.
    when: () => !isOfOneCompany,
    exported: true,
  }),
  column('LIST.GENERAL.STATE', 'state', 'RISK_STATE', { card: 'start' }),
  column<Risk>('LIST.GENERAL.CONTEXT', 'zoneRefs', (_zones, type, risk) => links(contextOf(risk), type)),
  riskScoreColumn({ path: 'activeScore' }),
  column<Risk>(
    'LIST.GENERAL.ACTIVE_RISK_SCORE',
    'currentRiskScoring',
    (current, type, { activeScore = current }) => band(type === 'sort' ? activeScore : current, type),
    { card: 'end', order: 'desc', keptInSight: true },
  ),
  column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  column('CREATION_DATE', 'creationDate', 'SORTDATE'),
]
