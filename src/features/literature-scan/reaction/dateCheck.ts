import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { dateFormat } from '@/framework/formats'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import type { AdverseReaction, DateCheck } from './reaction'

/** Within so many days a company has to pass on what it is told. */
const daysFor = (seriousness?: string) => (seriousness === 'NOT_SERIOUS' ? 90 : 15)

type Dated = Pick<AdverseReaction, 'reportingDate' | 'authorityReportDate' | 'adverseReactionEffect'>

/** A reaction counts as serious until the report says otherwise. */
export function dateCheckOf({
  reportingDate,
  authorityReportDate,
  adverseReactionEffect: effect,
}: Dated): DateCheck {
  if (!reportingDate) return { description: t('adverse-reaction.unspecified-date'), isLate: false }
  const due = dayjs(dayHere(reportingDate)).add(daysFor(effect?.seriousness), 'day').endOf('day')
  const late = dayjs(dayHere(authorityReportDate ?? clock.now()))
    .endOf('day')
    .diff(due, 'day')
  const key = authorityReportDate ? 'REPORTED' : 'OPEN'
  return {
    description: t(`ADVERSE_REACTION.DATE_CHECK.${key}_${late > 0 ? 'LATE' : 'IN_TIME'}`, {
      count: late,
      date: dateFormat(due.valueOf()),
    }),
    isLate: late > 0,
  }
}
