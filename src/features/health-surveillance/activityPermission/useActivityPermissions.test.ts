/*
 * Tests the permits of a health record from reading to saving, with mounted components and a faked
 * server. `open` mounts them and waits for the list; a test then decides, edits or saves, and
 * `writes` turns the server's log into short lines to compare. The answers depend on `earlier`,
 * `newest` and `failing`, which tests also change between reading and saving to play a colleague
 * or a refused request. `beforeEach` resets the log and the last two but leaves `earlier`, so each
 * test sets it before it calls `open`.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { referenceService } from '@/core/records/referenceService'
import { SessionUser } from '@/core/session/sessionUser'
import { type Health, type HealthRecord, useHealthRecord } from '@/features/examinations'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { drafts } from '@/offline/drafts'
import { type PermitSettings, useActivityPermissions } from './useActivityPermissions'

vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

const codes = ['CRANE', 'NOISE', 'HEIGHT'].map((_id) => ({ _id, name: _id }))
// `permitsFor` makes one permit of each code, so the list has three entries even when the server
// stores none.
vi.spyOn(referenceService, 'getList').mockResolvedValue(codes)

const day = 86_400_000
const server = testServer()
/** Keys such as "POST tulan/activity-permission" that fail once. */
let failing: string[] = []
/**
 * Answers each permit query whatever it filters by, so the record's own permits and the employee's
 * earlier ones come from the same list.
 */
let earlier: object[] = []
/** What a colleague has stored since. */
let newest: Record<string, unknown> | undefined
/**
 * Empty parts are dropped: a DELETE of `tulan/activity-permission/old` without a body becomes
 * 'DELETE old', and a POST without an id in its path 'POST CRANE APPROVED'.
 */
const writes = () =>
  server.seen.flatMap(({ method, path, body }) => {
    if (method === 'GET' || !path.startsWith('tulan/activity-permission') || path.endsWith('/query'))
      return []
    const { dutyId, approvalStatus } = (body ?? {}) as Record<string, string>
    return [method, path.split('/')[2], dutyId, approvalStatus].filter(Boolean).join(' ')
  })

beforeEach(() => {
  page.user = new SessionUser({
    _id: 'me',
    managingRoles: ['DOCTOR'],
    account: {
      _id: 'me',
      name: 'Me',
      permissionsMap: {
        UI_GENERAL_MODIFY: true,
        MANDATORY_EXAMINATION_COMPLETE: true,
        OTHERUSER_RELATED_DATA_MODIFY: false,
      },
    },
  })
  page.user.managingEntities = []
  // With this module on, the employee's groups are asked for. The null answer below counts as no
  // groups, so no permit in these tests is required.
  page.user.isModuleEnabled = (id) => id === 'EMPLOYEE_SET'
  failing = []
  newest = undefined
  server.seen.length = 0
  server.answer = async ({ method, path, body }) => {
    if (path === 'tulan/activity-permission/query') return { body: { list: earlier } }
    if (path.endsWith('/query')) return { body: { list: [] } }
    // The employee is in none.
    if (path.startsWith('tulan/custom-employee-group/groups-of')) return { body: null }
    if (failing.includes(`${method} ${path}`)) {
      // The key goes with its first match, so the same request succeeds when a later save repeats
      // it. Queries are answered further up and can't fail this way.
      failing = failing.filter((one) => one !== `${method} ${path}`)
      return { status: 500, body: {} }
    }
    if (method === 'GET' && path.startsWith('tulan/activity-permission/')) return { body: newest }
    // An id in the body wins over 'made', which is therefore what an examination stored without an
    // id gets.
    return { body: method === 'DELETE' ? { removed: true } : { _id: 'made', ...(body as object) } }
  }
})

async function open(settings: PermitSettings, examination: HealthRecord = {}, isContinued = false) {
  let health!: Health
  let permits!: ReturnType<typeof useActivityPermissions>
  const found = vi.fn()
  const Chooser = defineComponent({
    setup() {
      permits = useActivityPermissions(health, settings, { found, returned: vi.fn() })
      return () => h('p')
    },
  })
  const given = ref(examination)
  // Compared with the state before mounting instead of with false, because `open` doesn't unmount
  // the pages of earlier tests.
  const wasUnsaved = hasUnsavedWork()
  // The outer setup runs before that of its child, so `health` is set by the time
  // `useActivityPermissions` takes it.
  mount(
    defineComponent({
      setup() {
        health = useHealthRecord<HealthRecord>({
          address: 'examination',
          record: () => given.value,
          employee: () => ({ _id: 'e' }),
          completionRight: 'MANDATORY_EXAMINATION_COMPLETE',
          parts: ['permits', 'permitCheck'],
          draft: { prefix: 'e-mandatory-', isContinued },
        })
        return () => h(Chooser)
      },
    }),
  )
  // Nothing has been decided while the permits are on their way.
  expect(hasUnsavedWork()).toBe(wasUnsaved)
  // The list is empty until the read has answered, so its length tells that the permits have
  // arrived.
  await vi.waitFor(() => expect(permits.permits.value).toHaveLength(3))
  return {
    health,
    permits,
    found,
    // Searches at each call, since a save or a reload can put other objects into the list.
    permitOf: (duty: string) => permits.permits.value.find((one) => one.dutyId === duty)!,
  }
}

test('a permit that is issued anew goes only once its copy is stored, and nothing is sent twice', async () => {
  earlier = [
    { _id: 'old', dutyId: 'CRANE', approvalStatus: 'APPROVED', stemmingEntityRefs: [{ _id: 'before' }] },
  ]
  const { health, permits, permitOf, found } = await open({ reissues: true })
  permits.decide(permitOf('NOISE'), 'DENIED')
  // One failure for each of the first two saves: in the first, CRANE's POST is refused while NOISE
  // is stored; in the second, CRANE is stored but `old` can't be deleted. Only that DELETE is left
  // for the third.
  failing = ['POST tulan/activity-permission', 'DELETE tulan/activity-permission/old']

  await expect(health.screen.save()).rejects.toMatchObject({ status: 500 })
  expect(writes()).toEqual(['POST CRANE APPROVED', 'POST NOISE DENIED'])
  await expect(health.screen.save()).rejects.toBeInstanceOf(Error)
  expect(found).not.toHaveBeenCalled()
  await health.screen.save()
  expect(found).toHaveBeenCalled()
  expect(writes().slice(2)).toEqual(['POST CRANE APPROVED', 'DELETE old', 'DELETE old'])
  expect(permitOf('CRANE')).toMatchObject({
    stemmingEntityRefs: [{ _id: 'made' }],
    createdByRef: { _id: 'me' },
  })
})

test('permits that a colleague has issued anew meanwhile are replaced, but for what was decided here', async () => {
  const issued = (_id: string, dutyId: string, approvalStatus: string) => ({
    _id,
    dutyId,
    approvalStatus,
    stemmingEntityRefs: [{ _id: 'transfer' }],
  })
  earlier = [issued('crane', 'CRANE', 'APPROVED'), issued('noise', 'NOISE', 'APPROVED')]
  const { health, permits, permitOf } = await open({ reissues: true }, { _id: 'transfer' })
  await health.screen.edit()
  permits.decide(permitOf('NOISE'), 'DENIED')
  // None of these has a `creationDate`, so the stable sort in `newestPermit` keeps their order and
  // the last one listed for CRANE, `theirs`, holds. `left` has the same duty under another id and
  // is deleted as well.
  earlier = [
    // Theirs ended before it had deleted this one.
    issued('left', 'CRANE', 'APPROVED'),
    issued('theirs', 'CRANE', 'DENIED'),
    issued('second', 'NOISE', 'APPROVED'),
  ]
  await health.screen.save()
  const deleted = ['DELETE left', 'DELETE theirs', 'DELETE second']
  // `crane` and `noise` get no DELETE, as the save reads the record's permits again before it
  // sends anything.
  expect(writes()).toEqual(['POST CRANE DENIED', 'POST NOISE DENIED', ...deleted])
})

test.each([
  ['all', []],
  ['some', ['POST tulan/activity-permission']],
])(
  'a last day that is corrected while %s permits are stored reaches them with the next save',
  async (_, refused) => {
    earlier = []
    failing = refused
    const settings = { reissues: true, defaultEndDate: 900 * day }
    const { health, permits, permitOf } = await open(settings, { startTime: day, endTime: day })
    for (const duty of ['CRANE', 'NOISE']) permits.decide(permitOf(duty), 'DENIED')
    const { answer } = server
    // Corrects the setting while a permit is on its way, so what was sent still ends on day 900
    // when the default is already 950.
    server.answer = (call) => {
      if (call.method === 'POST' && call.path === 'tulan/activity-permission')
        settings.defaultEndDate = 950 * day
      return answer!(call)
    }
    // Rejects in the second case only. CRANE is sent first and is the one refused, so NOISE is
    // stored with day 900 in both.
    await health.screen.save().catch(() => {})
    const { _id, durationScope } = permitOf('NOISE')
    expect(durationScope!.endDate! / day).toBe(900)
    // NOISE begins with the record and ends on a former default, 900, so `periodOf` moves it to
    // 950. As permits are reissued, that means a new one and a DELETE of the one just stored.
    await health.screen.save()
    const lastDays = ['CRANE', 'NOISE'].map((duty) => permitOf(duty).durationScope!.endDate! / day)
    expect(lastDays).toEqual([950, 950])
    expect(writes()).toContain(`DELETE ${_id}`)
    expect(permitOf('NOISE')._id).not.toBe(_id)
  },
)

test.each<[string, (page: Awaited<ReturnType<typeof open>>) => Promise<unknown>]>([
  ['that arrive after it', ({ permits }) => permits.read.reload()],
  [
    'whose save was given up',
    async ({ health }) => {
      failing = ['POST tulan/activity-permission']
      await expect(health.screen.save()).rejects.toMatchObject({ status: 500 })
      await health.screen.cancel()
      // This edit begins with 950 already set, so 900 must still count among the former ends for
      // the permit to follow.
      await health.screen.edit()
      // The watcher of `beingEdited` runs in Vue's next flush, which has to pass before the save.
      await nextTick()
    },
  ],
])('the last day is corrected: permits %s get it, too', async (_, meanwhile) => {
  const durationScope = { startDate: day, endDate: 900 * day }
  const stemmingEntityRefs = [{ _id: 'transfer' }]
  earlier = [{ _id: 'crane', dutyId: 'CRANE', approvalStatus: 'DENIED', durationScope, stemmingEntityRefs }]
  const settings = { reissues: true, defaultEndDate: 900 * day }
  const page = await open(settings, { _id: 'transfer', startTime: day, endTime: day })
  const { health, permitOf } = page
  await health.screen.edit()
  settings.defaultEndDate = 950 * day
  await meanwhile(page)
  await health.screen.save()
  expect(permitOf('CRANE').durationScope!.endDate! / day).toBe(950)
})

test.each([true, false])(
  'a last day that a colleague has chosen meanwhile stays, and another that their record gave follows (reissued: %s)',
  async (reissues) => {
    // The period starts on the record's own day, so just the last day is in question.
    const lasting = (dutyId: string, days: number, limitedByDate?: boolean) => ({
      ...{ _id: dutyId.toLowerCase(), dutyId, approvalStatus: 'DENIED', limitedByDate },
      durationScope: { startDate: day, endDate: days * day },
      stemmingEntityRefs: [{ _id: 'examination' }],
    })
    earlier = [lasting('CRANE', 900), lasting('NOISE', 900), lasting('HEIGHT', 900)]
    const settings = { reissues, defaultEndDate: 900 * day }
    const { health, permitOf } = await open(settings, { _id: 'examination', startTime: day, endTime: day })
    await health.screen.edit()
    settings.defaultEndDate = 950 * day
    // They have taken the third one back.
    earlier = [lasting('CRANE', 920, true), lasting('NOISE', 930)]
    newest = lasting('NOISE', 930)
    await health.screen.save()
    const lastDays = ['CRANE', 'NOISE', 'HEIGHT'].map((duty) => permitOf(duty).durationScope?.endDate)
    // CRANE keeps 920 because `limitedByDate` is set, NOISE's 930 gives way to the new default,
    // and HEIGHT, no longer listed, is an undecided permit without a period.
    expect(lastDays).toEqual([920 * day, 950 * day, undefined])
    // A POST or PUT would show the duty, a DELETE the id in small letters, hence both spellings.
    expect(writes().filter((write) => /HEIGHT|height/.test(write))).toEqual([])
  },
)

test('a new examination takes earlier permits over, and one that was taken back goes', async () => {
  earlier = [
    { _id: 'old', dutyId: 'CRANE', approvalStatus: 'APPROVED', stemmingEntityRefs: [{ _id: 'before' }] },
    { _id: 'noise', dutyId: 'NOISE', approvalStatus: 'DENIED', stemmingEntityRefs: [{ _id: 'before' }] },
  ]
  const { health, permits, permitOf } = await open(
    { defaultChangeDates: true, defaultEndDate: 900 * day },
    { startTime: 500 * day, endTime: 500 * day },
  )
  expect(permits.dates).toEqual({ hasEarlier: true, areRefreshed: true })
  expect(health.permits).toHaveLength(3)
  // A stored permit that loses its status is deleted on saving, whereas HEIGHT, never stored,
  // causes no request.
  permits.decide(permitOf('NOISE'), undefined)
  await health.screen.save()
  expect(writes()).toEqual(['PUT CRANE APPROVED', 'DELETE noise'])
  // The earlier permit had no period, so it gets a fresh one: from the examination's end, day 500,
  // to the default last day, 900.
  expect(permitOf('CRANE')).toMatchObject({
    fromPreviousRecord: true,
    durationScope: { startDate: 500 * day, endDate: 900 * day },
  })
})

test('what a colleague has decided about a permit since stays', async () => {
  const crane = {
    _id: 'crane',
    dutyId: 'CRANE',
    approvalStatus: 'APPROVED',
    stemmingEntityRefs: [{ _id: 'before' }],
  }
  earlier = [crane]
  const { health } = await open({ defaultChangeDates: true }, { startTime: day, endTime: day })
  newest = { ...crane, approvalStatus: 'DENIED', stemmingEntityRefs: [{ _id: 'before' }, { _id: 'theirs' }] }
  await health.screen.save()
  // The PUT builds on what the server holds now, not on what was read at opening: DENIED and
  // `theirs` come from `newest`, and the new examination, `made`, is added behind them.
  expect(server.seen.findLast(({ method }) => method === 'PUT')!.body).toMatchObject({
    approvalStatus: 'DENIED',
    durationScope: { startDate: day },
    stemmingEntityRefs: [{ _id: 'before' }, { _id: 'theirs' }, { _id: 'made' }],
  })
})

test('a draft brings back what was decided, also about earlier permits', async () => {
  const [crane, noise] = ['CRANE', 'NOISE'].map((dutyId) => ({
    _id: dutyId.toLowerCase(),
    dutyId,
    approvalStatus: 'APPROVED',
    stemmingEntityRefs: [{ _id: 'before' }],
  }))
  earlier = [crane!, noise!]
  // A kept edit applies if its id matches the listed permit, or if neither has one. So CRANE and
  // HEIGHT become DENIED, while NOISE, kept without an id but now listed as `noise`, stays
  // APPROVED.
  vi.spyOn(drafts, 'read').mockResolvedValue([
    { ...crane, approvalStatus: 'DENIED' },
    // Nobody had decided about it when the draft was kept.
    { dutyId: 'NOISE', approvalStatus: 'DENIED' },
    { dutyId: 'HEIGHT', approvalStatus: 'DENIED' },
  ])
  const { health, permits } = await open({}, {}, true)
  expect(permits.permits.value.map(({ approvalStatus }) => approvalStatus)).toEqual([
    'DENIED',
    'APPROVED',
    'DENIED',
  ])
  await health.screen.save()
  // NOISE is sent although nobody touched it, because the new examination takes it over. Sorting
  // leaves the order of the requests open.
  expect(writes().toSorted()).toEqual(['POST HEIGHT DENIED', 'PUT CRANE DENIED', 'PUT NOISE APPROVED'])
})
