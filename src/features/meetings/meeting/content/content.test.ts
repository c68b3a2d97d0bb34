/*
 * Checks the pure functions that build and change agenda items and decisions, and two service
 * calls that go through a test server. The fixtures are plain references, so most cases compare a
 * returned object with a literal and need no server. The last test reads the list of requests the
 * server has seen, which is why that list and the cache are emptied before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import type { MeetingForm } from '../meetingForm'
import { allows, nextOf } from './agendaActions'
import { type AgendaItemState, decisionOfMeeting, itemOfMeeting, withoutMeeting } from './contentItem'
import { agendaItemFor, meetingContentService } from './meetingContentService'

/**
 * Every request gets an empty list and a count of zero, which serves both list queries and counts.
 */
const server = testServer(() => ({ body: { list: [], count: 0 } }))
beforeEach(() => {
  clearCache()
  // Setting the length empties the same array in place, so the server goes on recording into it.
  server.seen.length = 0
})

const mill = { _id: 'c1', name: 'Mill', type: 'COMPANY' }
const june = { _id: 'm1', name: 'June', type: 'MEETING' }

test('a record on an agenda keeps its origins, and says which record it is', () => {
  const finding = {
    _id: 'n1',
    uniqueName: 'N-12',
    name: 'Leak',
    companyRef: mill,
    stemmingEntityRefs: [{ _id: 'i1', type: 'INCIDENT' }],
  }
  expect(agendaItemFor(finding, 'NCR')).toEqual({
    _class: '.MeetingAgendaItem',
    state: 'TODISCUSS',
    name: 'N-12:Leak',
    companyRefs: [mill],
    stemmingEntityRefs: [
      { _id: 'i1', type: 'INCIDENT' },
      { _id: 'n1', name: 'Leak', type: 'NCR', uniqueName: 'N-12' },
    ],
  })
  // The item gets a list of its own; the finding must not gain a reference to itself by being put
  // on an agenda.
  expect(finding.stemmingEntityRefs).toHaveLength(1)
  // toEqual would let a key with the value undefined pass, so the absence of the key is checked by
  // itself.
  expect(agendaItemFor({ _id: 'r1', _class: 'Risk', name: 'Noise' })).not.toHaveProperty('companyRefs')
  // An empty companyRefs counts as none, and the single companyRef is used instead.
  expect(agendaItemFor({ _id: 'r1', companyRefs: [], companyRef: mill }).companyRefs).toEqual([mill])
})

// The limit of 400 covers the whole name: "N-12:" takes 5 characters, which leaves 395 for the
// rest.
test.each([
  [{ name: 'Leak' }, 'Leak'],
  [{ uniqueName: 'N-12', description: 'Oil on the floor' }, 'N-12:Oil on the floor'],
  [{ uniqueName: 'N-12', name: 'x'.repeat(500) }, `N-12:${'x'.repeat(395)}`],
])('a record with %j is discussed as "%s"', (record, name) => {
  expect(agendaItemFor({ _id: 'n1', ...record }).name).toBe(name)
})

// Only DECIDED depends on whether the meeting is new; a stored meeting leaves its decided items as
// they are.
test.each<[AgendaItemState, onNew: AgendaItemState, onStored: AgendaItemState]>([
  ['CREATED', 'TODISCUSS', 'TODISCUSS'],
  ['UNDEFINED', 'TODISCUSS', 'TODISCUSS'],
  ['TODISCUSS', 'TODISCUSS', 'TODISCUSS'],
  ['STANDING', 'STANDING', 'STANDING'],
  ['DECIDED', 'TODISCUSS', 'DECIDED'],
  ['CONCLUDED', 'CONCLUDED', 'CONCLUDED'],
])('saving a meeting makes a %s item %s when it is new, else %s', (state, onNew, onStored) => {
  expect(itemOfMeeting({ state }, june, true).state).toBe(onNew)
  expect(itemOfMeeting({ state }, june, false).state).toBe(onStored)
})

test('a meeting is named once in what belongs to it, by its current name', () => {
  const may = { _id: 'm0', name: 'May', type: 'MEETING' }
  const renamed = { ...june, name: 'June, moved' }
  const item = itemOfMeeting({ state: 'TODISCUSS', relatedMeetingRefs: [june, may] }, renamed, false)
  expect(item).toMatchObject({ relatedMeetingRefs: [renamed, may], stemmingEntityRefs: [renamed] })
  // An empty agendaRef is left out altogether, not passed on as an empty string.
  expect(decisionOfMeeting({ name: 'Fence', agendaRef: '' }, june)).toEqual({
    name: 'Fence',
    relatedMeetingRefs: [june],
  })
  // One call takes away one reference, so of two to the same meeting the second stays.
  expect(withoutMeeting([may, june, june], 'm1')).toEqual([may, june])
})

test.each<[AgendaItemState, ...actions: string[]]>([
  ['CREATED', 'postpone', 'conclude'],
  ['UNDEFINED', 'postpone', 'conclude'],
  ['TODISCUSS', 'postpone', 'conclude'],
  ['STANDING'],
  ['DECIDED', 'conclude'],
  ['CONCLUDED', 'repeat'],
  // A newer server's.
  ['DEFERRED' as AgendaItemState],
])('an item that is %s can be handled by %s %s', (state, ...actions) => {
  const possible = (item: object, isNew = false) =>
    (['postpone', 'repeat', 'conclude'] as const).filter((action) =>
      allows(action, { state, ...item }, { screen: { isNew } } as MeetingForm),
    )
  expect(possible({})).toEqual(actions)
  // A new meeting may still be given up.
  expect(possible({}, true)).toEqual(actions.filter((action) => action !== 'conclude'))
  // Only CONCLUDED offers repeat at all, so that is the row in which the flag makes the
  // difference.
  expect(possible({ repeatedOnNextMeeting: true })).not.toContain('repeat')
})

test('a repeated item is a new one that keeps what it was raised from', () => {
  const leak = { _id: 'n1', type: 'NCR' }
  const item = {
    _id: 'a1',
    uniqueName: 'A-1',
    name: 'Leak',
    state: 'CONCLUDED' as const,
    relatedMeetingRefs: [june],
    stemmingEntityRefs: [leak, june, june],
  }
  // toEqual ignores keys that are undefined, which is how _id, uniqueName and relatedMeetingRefs
  // are cleared. Of the two references to June only the first goes.
  expect(nextOf(item, 'm1')).toEqual({ name: 'Leak', state: 'CREATED', stemmingEntityRefs: [leak, june] })
})

test('nothing is asked for no ids, and a record without agenda items is on none', async () => {
  expect(await meetingContentService.getAgendaItemsByIds([])).toEqual([])
  // This has to come before the next call, which does send a request.
  expect(server.seen).toEqual([])
  expect(await meetingContentService.isAddedAsMeetingAgenda({ _id: 'n1' })).toBe(false)
})
