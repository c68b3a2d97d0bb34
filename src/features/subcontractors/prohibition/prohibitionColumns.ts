import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { type Column, column, type ColumnOptions } from '@/framework/table/columns'
import type { KindName } from '@/framework/renderers/rendererService'
import { rendererService } from '@/framework/renderers/rendererService'
import type { RenderType } from '@/framework/renderers/rendererKind'
import { isProhibited, type Prohibitable } from './prohibition'

/** Shows a detail of the ban; of a ban that was lifted, nothing. */
function whileProhibited(kind: KindName) {
  const render = rendererService.Renderer(kind)
  return (value: unknown, type: RenderType, row: Prohibitable) =>
    isProhibited(row) ? render(value, type, row) : ''
}

const renderDate = whileProhibited('SORTDAY')
/** Found by what is shown, and as year, month and day without separators. */
function startDate(value: unknown, type: RenderType, row: Prohibitable) {
  if (type !== 'filter') return renderDate(value, type, row)
  if (!value || !isProhibited(row)) return ''
  return `${dayjs(dayHere(value as number)).format('YYYYMMDD')} ${String(renderDate(value, type, row))}`
}

/** Whether somebody or something is banned, by whom, why and since when. */
export const prohibitionColumns = <Row extends Prohibitable>(
  when: () => boolean,
  { keptInSight }: Pick<ColumnOptions, 'keptInSight'> = {},
): Column<Row>[] => [
  column<Prohibitable>('SUBCONTRACTOR.STATE', 'state', 'PROHIBITION_STATE', {
    when,
    card: 'start',
    keptInSight,
  }),
  column<Prohibitable>(
    'LIST.GENERAL.PROHIBITED_BY',
    'prohibitionInfo.prohibitedByRef',
    whileProhibited('ENTITY_RELATION'),
    { when },
  ),
  column<Prohibitable>(
    'LIST.GENERAL.PROHIBITION_REASON',
    'prohibitionInfo.prohibitionReasonDescription',
    whileProhibited('STRING'),
    { when },
  ),
  column<Prohibitable>(
    'LIST.DATE.PROHIBITION_START_DATE',
    'prohibitionInfo.prohibitionStartDate',
    startDate,
    { when },
  ),
]
