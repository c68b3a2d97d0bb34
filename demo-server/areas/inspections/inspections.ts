/*
 * Prints an inspection as lines of text and removes its answers along with it. The answers are
 * records of their own that point at the inspection through `inspectionRef`, so both hooks have to
 * look them up first.
 */
import type {
  Inspection,
  InspectionChecklistItem,
} from '../../../src/features/inspections/inspection/inspection.ts'
import { defineArea } from '../../areas.ts'
import type { StoredRecord } from '../../records/store.ts'
import { printedDay } from '../documents/printedDay.ts'

type Item = StoredRecord & InspectionChecklistItem

const itemPath = 'inspection-checklist-item'

const choiceNames: Record<string, string> = {
  YES: 'Evet',
  NO: 'Hayır',
  NA: 'Uygulanamaz',
  EXISTING: 'Var',
  NOT_EXISTING: 'Yok',
  SUFFICIENT: 'Yeterli',
  INSUFFICIENT: 'Yetersiz',
  PASS: 'Geçti',
  FAIL: 'Kaldı',
}

function answerLines({ displayIndex = '', specItemRef, fieldValue, comment }: Item): string[] {
  const value = fieldValue?.value ?? '-'
  // Both tests are needed: a date without an answer has become '-' by now, and only a number may
  // go to `printedDay`.
  const isDate = specItemRef?.fieldDataType?._class === '.DateFieldDataType' && typeof value === 'number'
  const shown = isDate ? printedDay(value) : (choiceNames[value] ?? value)
  // Trimming takes off the space that a missing index leaves in front. A comment becomes a second,
  // indented line below its answer.
  return [`${displayIndex} ${specItemRef?.name}: ${shown}`.trim(), ...(comment ? [`    ${comment}`] : [])]
}

export default defineArea({
  afterRemove: {
    inspection({ _id }, { store }) {
      for (const item of store.all<Item>(itemPath))
        if (item.inspectionRef?._id === _id) store.remove(itemPath, item._id)
    },
  },
  printLines: {
    inspection(record, records) {
      const { specRef, score, maxScore, percentageScore } = record as Inspection
      // Numeric comparison puts item 2 before item 10, which a plain comparison of text would turn
      // round.
      const items = records
        .query<Item>(itemPath, { inspectionIds: [record._id] })
        .toSorted((a, b) =>
          (a.displayIndex ?? '').localeCompare(b.displayIndex ?? '', 'en', { numeric: true }),
        )
      // Without a maximum, or with one of 0, the line of the score is left out. The percentage is
      // printed as stored, not worked out here.
      return [
        specRef?.name ?? '',
        ...(maxScore ? [`Puan: ${score} / ${maxScore} (%${percentageScore})`] : []),
        '',
        ...items.flatMap(answerLines),
      ]
    },
  },
})
