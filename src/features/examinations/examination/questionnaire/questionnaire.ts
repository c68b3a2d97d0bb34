import { nameOf } from '@/framework/fields/dates/durations'
import { codeText, findText, t } from '@/ui/translate'
import type { TestFlag } from '../../healthRecord/health'
import {
  type DependencyDetails,
  type Examination,
  type Observation,
  type ObservationGroup,
  observationsOf,
  type Period,
} from '../examination'

const order = ['ANAMNESIS', 'PHYSOBS', 'LABOBS', 'DUTIES']
const cigarettes = '.CigaretteDependencyQuestionnaireItem'
const dependencies = [
  cigarettes,
  '.AlcoholDependencyQuestionnareItem',
  '.NarcoticsDependencyQuestionnareItem',
]

export const isDependency = ({ _class = '' }: Observation): boolean => dependencies.includes(_class)
export const isAboutCigarettes = ({ _class }: Observation): boolean => _class === cigarettes

const nothingConsumed = (): DependencyDetails => ({
  state: 'NO',
  duration: null,
  period: 'YEAR',
  quitDuration: null,
  quitPeriod: 'YEAR',
  usagePeriod: null,
})

const noAmount = ({ amountConsumed }: Observation) => (amountConsumed ? { amountConsumed: null } : {})

const withItems = (
  groups: readonly ObservationGroup[],
  change: (item: Observation) => Observation,
): ObservationGroup[] => groups.map((group) => ({ ...group, items: (group.items ?? []).map(change) }))

/** Groups that aren't known here stay behind the others. */
const inOrder = (groups: readonly ObservationGroup[]): ObservationGroup[] => {
  const place = ({ _id }: ObservationGroup) => (order.includes(_id) ? order.indexOf(_id) : order.length)
  return groups.toSorted((one, other) => place(one) - place(other))
}

/** A new examination starts with the last answers, but for what the employee consumes. */
export const forNewExamination = (last: readonly ObservationGroup[]): ObservationGroup[] =>
  inOrder(
    withItems(last, (item) =>
      isDependency(item) ? { ...item, ...noAmount(item), dependencyDetails: nothingConsumed() } : item,
    ),
  )

/** A stored one keeps its answers; a placeholder has none of its own. */
export function forStoredExamination(
  { dummy, observations }: Examination,
  last: readonly ObservationGroup[],
): ObservationGroup[] {
  const own = !dummy && Array.isArray(observations) && observations.length ? observations : last
  return inOrder(
    withItems(own, (item) => {
      if (!isDependency(item)) return item
      const details = item.dependencyDetails ?? nothingConsumed()
      return {
        ...item,
        dependencyDetails: {
          ...details,
          period: details.period ?? 'YEAR',
          quitPeriod: details.quitPeriod ?? 'YEAR',
        },
      }
    }),
  )
}

/** Who consumes nothing has no periods and no amount either. */
export const withoutUnusedPeriods = (groups: readonly ObservationGroup[]): ObservationGroup[] =>
  withItems(groups, (item) =>
    isDependency(item) && item.dependencyDetails?.state === 'NO'
      ? { ...item, ...noAmount(item), dependencyDetails: { state: 'NO', ...noPeriods } }
      : item,
  )
const noPeriods = { duration: null, period: null, quitDuration: null, quitPeriod: null, usagePeriod: null }

/** Texts of the questionnaire are keys, but for the names of measurements. */
export const observationText = (key: string | undefined): string => (key ? (findText(key) ?? key) : '')

const shortestHeight = 30

const numberIn = (text: unknown) => Number(String(text).replace('D', '').replace(',', '.').trim())

export interface BodyMass {
  index?: number
  /** The height can't be meant in centimetres. */
  isHeightWrong?: boolean
}

/** From the last weight in kilograms and the last height in centimetres that were noted. */
export function bodyMassOf(examination: Examination): BodyMass {
  const measured = observationsOf(examination, '.ObservationQuestionnaireGroup').flatMap(
    ({ items = [] }) => items,
  )
  const last = (name: string) => measured.findLast((item) => item.name === name && item.value)?.value
  const [height, weight] = [numberIn(last('Boy') ?? 0), numberIn(last('Kilo') ?? 0)]
  if (height > 0 && height < shortestHeight) return { isHeightWrong: true }
  return height > 0 && weight > 0 ? { index: weight / (height * height * 0.0001) } : {}
}

/** "1,75" is meant in metres: the digits are the height in centimetres. "175,5" is in centimetres already. */
export function heightDigits(text: string): string {
  const [centimetres = ''] = /\d+[.,]\d+/.exec(text) ?? []
  return numberIn(centimetres) >= shortestHeight ? centimetres : text.replaceAll(/\D/g, '')
}

export const isBloodPressure = (text: string): boolean => /^\d{1,3}\/\d{1,3}$/.test(text)

const laboratory = 'FORMS.EXAMINATION.OBSERVATIONS.LABORATORIAL'
/** Which test an answer speaks of, by its text key or the server's own key. */
const testFlags: [stringKey: string, textKey: string, flag: TestFlag][] = [
  ['p75192', `${laboratory}.BIOLOGICAL_ANALYSES.ITEMS.BLOOD`, 'bloodTest'],
  ['p283842159', `${laboratory}.BIOLOGICAL_ANALYSES.ITEMS.URINE`, 'urineTest'],
  ['p1865601838', `${laboratory}.RADIOLOGICAL_ANALYSES.NAME`, 'radiologyTest'],
  ['p427779108', `${laboratory}.PHYSIOLOGICAL_ANALYSES.ITEMS.AUDIOMETRY`, 'hearingTest'],
  ['p82017', `${laboratory}.PHYSIOLOGICAL_ANALYSES.ITEMS.SFT`, 'respiratoryTest'],
]

export function testFlagOf({ value, description, stringKey, key, name }: Observation): TestFlag | undefined {
  if (!value && !description) return undefined
  return testFlags.find(([own, text]) => own === stringKey || text === key || text === name)?.[2]
}

/** As in "3 years". */
function duration(amount: number | null | undefined, period: Period | null | undefined): string {
  if (!amount || amount < 0) return ''
  return nameOf(period === 'YEAR' ? 'year' : 'month', amount)
}

/** What the employee consumes or has consumed, as a phrase; empty when there is nothing to tell. */
export function dependencyUsageBasedOnFrequency(item: Observation): string {
  const { state, usagePeriod, ...details } = item.dependencyDetails ?? {}
  const lasted = duration(details.duration, details.period)
  const often = usagePeriod
    ? codeText(`EXAMINATION_MANDATORY.FREQUENCY.${usagePeriod}`)
    : isAboutCigarettes(item)
      ? t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.DAILY')
      : ''
  const amount =
    isAboutCigarettes(item) && item.amountConsumed
      ? `${item.amountConsumed} ${t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.PIECES')}`
      : ''
  const phrase = (...words: string[]) => `(${words.filter(Boolean).join(' ')})`
  if (state === 'YES' && lasted)
    return phrase(
      lasted + t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.SUFFIX'),
      often,
      amount,
      t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.USING'),
    )
  if (state !== 'QUIT') return ''
  const ago = duration(details.quitDuration, details.quitPeriod)
  return phrase(
    ago && `${ago} ${t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.UNTIL')}`,
    lasted && `${lasted} ${t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.DURING')}`,
    often,
    amount,
    t('EXAMINATION_MANDATORY.DEPENDENCY_USAGE.USED'),
  )
}
