/*
 * Checks what the device answers to reads, from stored server answers with queued writes laid over
 * them. `keep` hands an answer to `keepAnswer`, `noteStoredWrite` reports a write that the server
 * took, `queue` adds one that still waits, and `read` or `names` then asks as a page would. The
 * stores and the queue are shared state, so the order of the calls within a test is part of what
 * it checks. An `askedAt` of 1 makes an answer older than the writes noted before it arrives.
 */
import { describe, expect, test } from 'vitest'
import { changeAnswers, claimDevice, forgetAnswers } from './account'
import { getCachedQueryResponse, keepAnswer, noteStoredWrite, queuedFile } from './answers'
import { databaseStore } from './answerStores'
import { withDatabase } from './database'
import { enqueueOfflineRequest } from './enqueue'
import { getQueuedRequests } from './queue'
import { emptyAnswer, readKind } from './requests'
import { id, queue, tulan, useDevice } from './testDevice'

useDevice()

/**
 * An empty object is a body too: `{}` is truthy, so `read('zone/query', {})` is a POST, while a
 * read without `data` is a GET.
 */
const request = (path: string, data?: unknown) => ({
  method: data ? 'POST' : 'GET',
  url: `${tulan}/${path}`,
  data,
})
const keep = (path: string, query: unknown, data: unknown, account = 'ayse', askedAt = Date.now()) =>
  keepAnswer([databaseStore], { request: request(path, query), data, askedAt }, account)
const read = (path: string, data?: unknown, account = 'ayse') =>
  getCachedQueryResponse(request(path, data), account)
/**
 * Joined in list order, so one string such as 'DAc' checks membership, order and duplicates
 * together. It throws when there is no answer, so an expected '' means an empty list, not a
 * missing one.
 */
const names = async (path: string, query: object) =>
  ((await read(path, query)) as { list: { name: string }[] }).list.map(({ name }) => name).join('')
/**
 * `fields` come last and replace the defaults: `zone('a', { name: 'A' })` still has the id of a.
 */
const zone = (name: string, fields = {}) => ({ _id: id(name), name, companyRef: { _id: 'c1' }, ...fields })

test.each([
  ['GET', `healthcare/intervention/${id('a')}`, 'record', undefined],
  ['GET', 'reference/provinces?language=TR', 'list', []],
  ['GET', `employee-group/count-group/${id('a')}`, 'count', { count: 0 }],
  ['GET', `resource/binary-resource/thumbnail/${id('a')}`, 'file', undefined],
  ['GET', `non-conformity/${id('a')}/complete`, undefined, undefined],
  ['GET', `user/reactivate/${id('a')}`, undefined, undefined],
  ['GET', `meeting/send-meeting-call/${id('a')}`, undefined, undefined],
  ['GET', 'generate-mongo-id', undefined, undefined],
  ['GET', 'user/self', undefined, undefined],
  ['POST', 'zone/query/report', 'records', { list: [] }],
  ['POST', 'zone/count', 'count', undefined],
  ['POST', 'stats/ZONE/ALL', 'value', { count: 0 }],
  ['POST', 'company/authorized', 'value', []],
  ['POST', 'report-spec', undefined, undefined],
])('%s %s reads: %s, and without a copy %j', (method, path, kind, empty) => {
  // No body is passed, so the kind and the empty answer have to follow from the method and the
  // address alone.
  const asked = { method, url: `${tulan}/${path}` }
  expect([readKind(asked), emptyAnswer(asked)]).toEqual([kind, empty])
})

describe('stored answers', () => {
  test('answer only their own parameters and body', async () => {
    await keep('reference/provinces?language=TR', undefined, ['Türkçe'])
    await keep('zone/query', { companyIds: ['c1'] }, { list: [zone('a')] })
    expect(await read('reference/provinces?language=TR')).toEqual(['Türkçe'])
    expect(await read('reference/provinces?language=EN')).toBeUndefined()
    expect(await names('zone/query', { companyIds: ['c1'] })).toBe('a')
    // This body finds no stored answer, and there is no whole list to filter, so the list is made
    // of single records, of which there are none.
    expect(await names('zone/query', { companyIds: ['c2'] })).toBe('')
    // A row of a list is not handed out as an opened record, even though the device holds it.
    expect(await read(`zone/${id('a')}`)).toBeUndefined()
  })

  test.each([
    ['record', `zone/${id('a')}`, undefined, zone('a')],
    ['list', 'zone/query', {}, { list: [zone('a')] }],
  ])('a %s counts before the device has stored it, for its user only', async (_kind, path, query, answer) => {
    // Holds the account's turn open until `goOn()` is called. The kept answer then exists only
    // among the arrivals, and `before` has to be found there.
    let goOn = () => {}
    const busy = changeAnswers('ayse', () => new Promise<void>((resolve) => (goOn = resolve)))
    const keeping = keep(path, query, answer)
    for (const account of ['ayse', 'burak']) await queue('PUT', 'zone', zone('a', { floor: 2 }), { account })
    goOn()
    await Promise.all([busy, keeping])
    const states = (await getQueuedRequests()).map(({ before }) => before)
    // The arrival belongs to ayse, so burak's write to the same record gets no earlier state.
    expect(states).toEqual([{ [id('a')]: zone('a') }, undefined])
  })

  test('a stored write is laid over what a busy device had read before it, not over what came later', async () => {
    let goOn = () => {}
    const isFree = new Promise<void>((resolve) => (goOn = resolve))
    void changeAnswers('ayse', () => isFree)
    const list = (text: string) => ({ list: [zone('a', { text })] })
    // These calls are not awaited one by one, so the order in which they are made decides the
    // turns. The first two share a turn, the noted write closes that turn to newcomers, and the
    // last answer opens another one behind the write. If it joined the first turn, the write would
    // be laid over the colleague's newer text.
    const keeping = [
      keep('zone/query', { page: 1 }, list('old')),
      keep('zone/query', { page: 2 }, list('old')),
      noteStoredWrite({ method: 'PUT', url: `${tulan}/zone` }, zone('a', { text: 'own' }), 'ayse', []),
      keep('zone/query', { page: 2 }, list("a colleague's")),
    ]
    goOn()
    await Promise.all(keeping)
    expect(await read('zone/query', { page: 1 })).toEqual(list('own'))
    expect(await read('zone/query', { page: 2 })).toEqual(list("a colleague's"))
  })

  test('an answer that was on its way while something was saved has that, too', async () => {
    const note = (method: string, path: string, answer: unknown) =>
      noteStoredWrite({ method, url: `${tulan}/${path}` }, answer, 'ayse', [databaseStore])
    await note('POST', 'zone', zone('d'))
    // A second write to the same new record: the late list must show d once, with its last name.
    await note('PUT', 'zone', zone('d', { name: 'D' }))
    await note('PUT', 'zone', zone('a', { name: 'A' }))
    await note('DELETE', `zone/${id('b')}`, { removed: true })
    const keepLate = (path: string, query: unknown, answer: unknown) => keep(path, query, answer, 'ayse', 1)
    // The late list knows nothing of the four writes. D is put in front, a is renamed in its
    // place, b is dropped and c stays as it was, which gives 'DAc'.
    await keepLate('zone/query', {}, { list: [zone('a'), zone('b'), zone('c')] })
    for (const one of ['a', 'b']) await keepLate(`zone/${id(one)}`, undefined, zone(one))
    expect(await names('zone/query', {})).toBe('DAc')
    expect(await read(`zone/${id('a')}`)).toMatchObject({ name: 'A' })
    // The late copy of b comes out as undefined once the deletion is applied, and `storeAll`
    // stores nothing for that.
    expect(await read(`zone/${id('b')}`)).toBeUndefined()
  })

  // Empty filters and page settings exclude nothing. From 15 to 25 only b with 20 fits: a has 10
  // and c has no date. A condition that these records can't meet gives an empty list, not the
  // whole one.
  test.each([
    [{ companyIds: ['c1'], zoneIds: [], pageSize: -1, comparisonNeeded: false }, 'ab'],
    [{ creationDateFrom: 15, creationDateTo: 25 }, 'b'],
    [{ entityQuery: { ids: [id('c')] }, companyQuery: {} }, 'c'],
    [{ entityQuery: {}, companyQuery: { hierarchyGroupIds: ['north'] } }, ''],
  ])('the list of all records answers %j with "%s"', async (query, expected) => {
    const list = [
      zone('a', { creationDate: 10 }),
      zone('b', { creationDate: 20 }),
      zone('c', { companyRef: null }),
    ]
    await keep('zone/query', {}, { list })
    // The list was kept under another address, so it is found through `wholeList` and filtered on
    // the device.
    expect(await names('zone/query/report', query)).toBe(expected)
  })

  test('a list of the last months is found again later, but stands for no longer time', async () => {
    const list = [zone('a', { creationDate: 10 }), zone('b', { creationDate: 20 })]
    await keep('zone/query', { creationDateFrom: 5 }, { list })
    // The stored list began at 5, which is not later than 15, so it can serve. Its rows are then
    // cut to the asked time: a with 10 goes, b with 20 stays.
    expect(await names('zone/query', { creationDateFrom: 15 })).toBe('b')
    // Now 5 is later than 1: the stored list may lack records from between, so it is not used at
    // all.
    expect(await names('zone/query', { creationDateFrom: 1 })).toBe('')
  })

  test('a list that was never read has the records that were saved or opened, and what waits', async () => {
    await noteStoredWrite({ method: 'POST', url: `${tulan}/zone` }, zone('a'), 'ayse', [databaseStore])
    for (const one of ['b', 'c']) await keep(`zone/${id(one)}`, undefined, zone(one))
    await keep(`zone/${id('d')}`, undefined, zone('d', { companyRef: { _id: 'c2' } }))
    await queue('PUT', 'zone', zone('b', { name: 'B' }))
    await queue('DELETE', `zone/${id('c')}`)
    // Queued changes come first, then the known records that no change touches. B is the queued b,
    // c is deleted, d belongs to c2, and a follows: 'Ba'.
    expect(await names('zone/query', { companyIds: ['c1'] })).toBe('Ba')
  })

  test('follow a write that the server took', async () => {
    await keep('zone/query', {}, { list: [zone('a'), zone('b')] })
    await keep(`zone/${id('a')}`, undefined, zone('a'))
    const note = (method: string, path: string, answer: unknown) =>
      noteStoredWrite({ method, url: `${tulan}/${path}` }, answer, 'ayse', [databaseStore])
    await note('PUT', 'zone', zone('a', { name: 'A' }))
    // With `removed: false` the server has deleted nothing, so `noteStoredWrite` returns early and
    // b stays listed.
    await note('DELETE', `zone/${id('b')}`, { removed: false })
    expect(await read(`zone/${id('a')}`)).toMatchObject({ name: 'A' })
    expect(await names('zone/query', {})).toBe('Ab')
    await note('DELETE', `zone/${id('a')}`, { removed: true })
    expect(await read(`zone/${id('a')}`)).toBeUndefined()
    expect(await names('zone/query', {})).toBe('b')
  })

  test('a date that was emptied is gone from the lists too, also from health data that come late', async () => {
    const path = 'healthcare/intervention'
    const due = zone('a', { dueDate: 10, rank: 1 })
    const emptied = zone('a', { name: 'A' })
    await keep(`${path}/query`, {}, { list: [due] })
    // `before` is what tells an emptied field from one that only lists have. It has `dueDate` and
    // the new record doesn't, so the date goes; `rank` is in neither, so the list keeps its own.
    const change = {
      method: 'PUT',
      url: `${tulan}/${path}`,
      data: emptied,
      before: { [due._id]: zone('a', { dueDate: 10 }) },
    }
    await noteStoredWrite(change, emptied, 'ayse', [databaseStore])
    // Only lists have a rank.
    const expected = { list: [{ ...emptied, rank: 1 }] }
    expect(await read(`${path}/query`, {})).toEqual(expected)
    // The same old list arrives once more, asked for before the write. It must not bring the date
    // back.
    await keep(`${path}/query`, {}, { list: [due] }, 'ayse', 1)
    expect(await read(`${path}/query`, {})).toEqual(expected)
  })

  test.each([
    ['another user', () => claimDevice('burak')],
    ['a logout', forgetAnswers],
  ])('go with %s, also those that arrive late; the queue stays', async (_what, change) => {
    await keep('zone/query', {}, { list: [zone('a')] })
    await queue('POST', 'zone', zone('b'))
    await change()
    await keep('zone/query', {}, { list: [zone('c')] })
    // Stored answers are looked up without regard to the account, so a or c would show here if
    // either were still in a store.
    expect(await read('zone/query', {}, 'burak')).toEqual({ list: [] })
    expect(await getQueuedRequests()).toHaveLength(1)
  })
})

test("the device keeps what is about somebody's health sealed, in answers and in the queue", async () => {
  const examination = { _id: id('a'), complaint: 'Dizzy' }
  await keep('examination/query', {}, { list: [examination] })
  await queue('POST', 'examination', { ...examination, _id: id('b'), story: 'Dizzy since today' })
  const stored = await withDatabase((database) =>
    Promise.all([database.getAll('queryCache'), database.getAll('requests')]),
  )
  // Makes sure that something sealed was stored; on empty stores the next check would pass without
  // proving anything.
  expect(JSON.stringify(stored).match(/sealedHealthData/g)).toHaveLength(3)
  expect(JSON.stringify(stored)).not.toContain('Dizzy')
  // Reading opens the records again, with the queued one in front of the stored one.
  expect(await read('examination/query', {})).toMatchObject({ list: [{ _id: id('b') }, examination] })
})

describe('queued writes', () => {
  test('show in the lists that ask for them, once, and in no other type', async () => {
    const path = 'healthcare/intervention'
    await keep(
      `${path}/query`,
      { state: 'Open' },
      { list: ['a', 'b', 'c'].map((one) => zone(one, { state: 'Open' })) },
    )
    await queue('POST', path, [zone('d', { state: 'Open' }), zone('e', { state: 'Done' })])
    await queue('PUT', path, [
      zone('d', { name: 'D', state: 'Open' }),
      zone('a', { name: 'A', state: 'Open' }),
    ])
    await queue('PUT', path, zone('b', { state: 'Done' }))
    await queue('DELETE', `${path}/${id('c')}`)
    await queue('POST', 'healthcare/examination-referral', zone('f', { state: 'Open' }))
    // Of the stored a, b and c, b no longer fits the state and c is deleted. The two writes to d
    // make one row, put in front, and f is of another type.
    expect(await names(`${path}/query`, { state: 'Open' })).toBe('DA')
    // No stored list answers this, so it is made of the queued changes, in the order of the
    // writes. Neither the start date nor the page number may hide them.
    expect(await names(`${path}/query`, { state: 'Done', creationDateFrom: 1, currentPage: 2 })).toBe('eb')
    expect(await names(`${path}/query`, { companyIds: ['c2'] })).toBe('')
    expect(await read(`${path}/${id('d')}`)).toMatchObject({ name: 'D', _queued: true })
  })

  test('have emptied a date for the lists, also once the record is changed again', async () => {
    await keep('zone/query', {}, { list: [zone('a', { dueDate: 10 })] })
    // Queued writes don't touch the stored list, which still has the date 10. The second round
    // checks that a later save doesn't let it show through again.
    for (const name of ['A', 'B']) {
      await queue('PUT', 'zone', zone('a', { name }))
      const { list } = (await read('zone/query', {})) as { list: object[] }
      expect(list).toMatchObject([{ name }])
      // `toMatchObject` ignores additional fields, so a date that is still there needs a check of
      // its own.
      expect(list[0]).not.toHaveProperty('dueDate')
    }
  })

  test('a file is kept sealed, listed with its record, and found by its id, not by a like name', async () => {
    for (const letter of ['a', 'b']) {
      // Both files have an empty name and the same file name, so only the id and the owner tell
      // them apart.
      const data = { _id: id(letter), name: '', ownerEntityRefs: [{ _id: `of ${letter}` }] }
      const file = new Blob([letter], { type: 'image/png' })
      const upload = { fields: { data }, fileField: 'resource', fileName: 'image.png', file }
      const write = { method: 'POST', url: `${tulan}/resource/binary-resource`, headers: {}, data, upload }
      await enqueueOfflineRequest(write, 'ayse', { mayBeStored: false })
    }
    // The size is that of the one letter in the file, not of its sealed form, and the empty name
    // gives way to the file name.
    expect(await read('resource/managed-resource/query', { entityIds: ['of b'], image: true })).toMatchObject(
      {
        list: [{ _id: id('b'), name: 'image.png', size: 1, mimeType: 'image/png' }],
      },
    )
    const file = (letter: string, account = 'ayse') =>
      queuedFile(`${tulan}/resource/binary-resource/medium/${id(letter)}`, account)
    expect(await (await file('b'))?.text()).toBe('b')
    // Nothing with the id of c is queued, and the file of b waits for ayse, not for burak.
    expect([await file('c'), await file('b', 'burak')]).toEqual([undefined, undefined])
    const kept = await withDatabase((database) => database.getAll('requests'))
    expect(JSON.stringify(kept)).not.toMatch(/image\.png|of b/)
    // A blob turns into an empty object in JSON, so the content has to be read separately.
    expect(await Promise.all(kept.map(({ upload }) => upload!.file.text()))).not.toContain('b')
  })
})
