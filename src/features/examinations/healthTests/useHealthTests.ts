/*
 * Keeps the tests of a health record on top of the linked rows that are stored with it. One read
 * fetches the tests of the employee: those that name the record as an origin become rows, and the
 * earlier ones are what the read has beyond the rows. Adding, changing, relating and unrelating
 * wait for the save of the record, whereas removing deletes at once. Codes of added tests are also
 * turned into flags for the health record.
 */
import { computed, type ComputedRef, type Ref } from 'vue'
import { dayOf } from '@/core/days'
import type { Read } from '@/core/read/useRead'
import { approvals } from '@/core/records/approvals'
import { createReference } from '@/core/records/references'
import { entityService, page, useRead } from '@/framework/recordScreen'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import type { Health, TestFlag } from '../healthRecord/health'
import { useLinkedRecords } from '../healthRecord/useLinkedRecords'
import { type ExaminationTestItem, type TestCode, testItemClass } from '../testItem/testItem'
import { sentTest } from '../testItem/testItemRules'
import type { HealthTests } from './healthTests'

const address = 'healthcare/examination-test-item'

/** Tests that the employee's exposure asks about, by their LOINC codes. */
export const testCodeFlags: Record<string, TestFlag> = {
  '89015-2': 'hearingTest',
  '24648-8': 'radiologyTest',
  '81458-2': 'respiratoryTest',
  '24356-8': 'urineTest',
  '58410-2': 'bloodTest',
}

export interface TestsOfRecord extends HealthTests {
  readonly rows: Readonly<Ref<ExaminationTestItem[]>>
  /** The employee's other tests. */
  readonly earlier: ComputedRef<ExaminationTestItem[]>
  readonly read: Read<ExaminationTestItem[]>
  change(item: ExaminationTestItem): void
  /** Takes over an earlier test with the next save. */
  relate(item: ExaminationTestItem): Promise<void>
  /** Takes a test out with the next save; a stored one is an earlier test again. */
  unrelate(item: ExaminationTestItem): void
  /**
   * Goes by what was shown or stored as a row, so an earlier test that was never related here
   * counts as new too.
   */
  isNew(item: ExaminationTestItem): boolean
  /** Others may have results by now. */
  readAgain(): Promise<void>
  /** Deletes a stored test. */
  remove(item: ExaminationTestItem): Promise<void>
}

/** The tests that are asked for and entered with a health record. */
export function useHealthTests(health: Health, { earlierSayNothing = false } = {}): TestsOfRecord {
  const owner = health.record
  const linked = useLinkedRecords<ExaminationTestItem>({
    health,
    part: 'tests',
    address,
    draftName: 'currentExaminationTestItems',
    toSend: sentTest,
  })
  /** The flags of all tests that were added since the page opened. */
  const flags = new Set<TestFlag>()

  // Without the check of the id, a reference that lacks one would match a record that has none
  // yet.
  const isRelated = ({ stemmingEntityRefs = [] }: ExaminationTestItem) =>
    !!owner._id && stemmingEntityRefs.some(({ _id }) => _id === owner._id)

  const isOfNewPage = health.screen.isNew
  const readDraft = async () => noteFlags((await linked.readDraft()).filter(linked.isNew))
  const load = (id: string) => entityService.queryList<ExaminationTestItem>(address, { employeeIds: [id] })
  const mayRead = page.user!.hasPermission('EXAMINATION_TEST_ITEM_LIST')
  const read = useRead(
    () => mayRead && health.employee._id,
    async (id) => {
      const all = await load(id)
      // Has to come before the draft: rows of the same id are replaced, so afterwards the stored
      // contents would cover what the draft had changed.
      linked.show(all.filter(isRelated))
      if (!isOfNewPage) await readDraft()
      return all
    },
  )
  // If the read has a, b and c while the rows hold b and a new d, then a and c are earlier.
  // Relating c makes it a row, which takes it out of here without another read.
  const earlier = computed(() => {
    const current = new Set(linked.rows.value.map(({ _id }) => _id))
    return (read.data ?? []).filter(({ _id }) => !current.has(_id))
  })

  const without = (item: ExaminationTestItem) => (read.data ?? []).filter(({ _id }) => _id !== item._id)

  // The flags add up and are handed over together: '89015-2' gives hearingTest, and '58410-2'
  // after it gives hearingTest and bloodTest. Other codes are passed over, and taking a test out
  // takes no flag back.
  function noteFlags(items: readonly ExaminationTestItem[]): void {
    for (const { testCode } of items) {
      const flag = testCodeFlags[testCode?._id ?? '']
      if (flag) flags.add(flag)
    }
    if (flags.size) health.implyTests([...flags])
  }

  function add(items: readonly ExaminationTestItem[]): void {
    for (const item of items) linked.add(item)
    noteFlags(items)
  }
  // With neither of these, the load reads the draft after the stored rows.
  if (isOfNewPage || !mayRead) void attempt(readDraft)

  return {
    rows: linked.rows,
    earlier,
    read,
    add,
    change: linked.replace,
    isNew: linked.isNew,
    // Rows that were changed here keep their contents. A test that was linked to the record
    // elsewhere meanwhile isn't a row yet and turns up among the earlier ones.
    async readAgain() {
      const all = await load(health.employee._id!)
      linked.refresh(all)
      read.data = all
    },
    // Leaves both lists alone unless the deletion went through. Then it has to go from both, or
    // the dropped row would come back as an earlier test.
    async remove(item) {
      const result = await approvals.deleteEntity(address, item)
      if (!result || !result.removed) return
      linked.drop(item)
      read.data = without(item)
    },
    newItem(testCode, as) {
      const { employeeRef, companyRef, creationDate, startTime } = owner
      // For a request this is false, and spreading false adds no fields.
      const result = as === 'result' && { completed: true, completionDate: clock.now(), anomalyFound: false }
      return {
        _class: testItemClass,
        testCode: { ...testCode, _class: '.ExaminationTestCode' } satisfies TestCode,
        employeeRef: employeeRef ?? createReference(health.employee, 'EMPLOYEE'),
        companyRef,
        creationDate,
        // A date without a time, which the hour of an evening visit would move to the next day.
        dueDate: startTime && dayOf(startTime),
        stemmingEntityRefs: [],
        ...result,
      }
    },
    // A test that was deleted meanwhile isn't linked and leaves the earlier ones.
    async relate(item) {
      const newest = await linked.link(item)
      if (!newest) read.data = without(item)
      else if (!earlierSayNothing) noteFlags([newest])
    },
    // The item is put back with the contents it has here, in place of the copy that was read; one
    // stored since the read is not in there at all.
    unrelate(item) {
      linked.unlink(item)
      if (!linked.isNew(item)) read.data = [...without(item), item]
    },
  }
}
