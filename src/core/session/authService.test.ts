/*
 * Plays whole page starts against a test server and checks the user that `authService` builds, the
 * requests it sends and the copies it leaves in `localStorage`. A test edits `answers`, opens a
 * page with `openPage` and awaits the user; opening another page in the same test acts as a
 * reload, because the modules start afresh while the storage stays. Answers must be set before the
 * step that requests them, as the server looks them up at the time of the request.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { testServer, type SeenRequest } from '@/core/http/testServer'

/**
 * The mock factory below is moved above the imports, so the function it uses has to be hoisted as
 * well.
 */
const setUserLang = vi.hoisted(() => vi.fn<(code?: string) => Promise<void>>())
vi.mock('@/core/i18n/i18nService', () => ({ i18nService: { setUserLang } }))

/**
 * Holds a password on purpose, so that the tests of the stored copies can see it removed; `own`
 * does the same with `accountPassword`.
 */
const profile = {
  _id: 'u1',
  _class: '.ManagingUser',
  languageId: 'en',
  account: {
    _id: 'u1',
    name: 'Ayşe Demir',
    email: 'ayse@example.com',
    password: 'd41d8',
    passwordExpirationDate: 5,
  },
  managingRoles: ['DOCTOR', 'MANAGER'],
  preferences: { uiPreferences: { sidebarClosed: true } },
  properties: { firebaseWebIds: ['old'] },
}
const tenant = {
  _id: 't1',
  name: 'Brackwater',
  _class: '.ManagingSelfOrganization',
  applicationName: 'Dravenor',
}
const own = { _id: 'u1', name: 'Ayşe Demir', account: { _id: 'u1', accountPassword: 'x' } }

/**
 * Keyed by request path, without the query.
 */
const good: Record<string, unknown> = {
  'tulan-status/info': { serverState: 'prod', applicationName: 'Tasmolinde' },
  'tulan-status/is-logged-in': { value: true },
  'tulan/user/self': profile,
  account: { permissionsMap: { USER_CREATE: true } },
  'tulan/managing-entity/mine': [tenant],
  'tulan/managing-entity/users-mine': { t1: [own] },
}
const copies = ['userProfile', 'permissionsMap', 'managingEntities_mine', 'managingEntities_usersMine']
/**
 * A missing key reads as null, the same as a stored `null`.
 */
const kept = (key: string): unknown => JSON.parse(localStorage.getItem(key) ?? 'null')

/** The answers by path; a number stands for a refusal, null for a lost connection. */
let answers: Record<string, unknown>
let server: ReturnType<typeof testServer>

function answer({ path }: SeenRequest) {
  const body = answers[path]
  if (body === null) return null
  return typeof body === 'number' ? { status: body } : { body }
}

/** A page that was just opened. */
async function openPage() {
  // Forgets the loaded modules, and with them the builds that `authService` holds and the state of
  // `page`. The imports must follow the reset and come together, so that the spies sit on the very
  // objects that this `authService` uses.
  vi.resetModules()
  const [{ authService }, { page }, neighbours, { clientConfig }, { pushTokens }] = await Promise.all([
    import('./authService'),
    import('@/core/page'),
    import('@/core/http/hooks'),
    import('@/core/config'),
    import('./pushTokens'),
  ])
  vi.spyOn(clientConfig, 'goToLogin').mockImplementation(() => {})
  const setOffline = vi.spyOn(neighbours.offline, 'setOffline')
  return { authService, page, clientConfig, pushTokens, setOffline, analytics: neighbours.analytics }
}
/**
 * Takes the paths from `good`, so a path that a test added to `answers` is gone afterwards.
 */
const loseConnection = () => (answers = Object.fromEntries(Object.keys(good).map((path) => [path, null])))

beforeEach(() => {
  localStorage.clear()
  setUserLang.mockReset()
  // A copy, so that a test can replace single answers without changing `good` for the next one.
  answers = { ...good }
  server = testServer(answer)
})

it('builds the user from one answer after the other', async () => {
  const { authService, page, setOffline } = await openPage()
  // The build asks for the server's info without waiting for it, so that request may overlap the
  // others and is left out of the count.
  const isOfChain = ({ path }: SeenRequest) => path !== 'tulan-status/info'
  let running = 0
  let mostRunning = 0
  server.answer = async (request) => {
    if (!isOfChain(request)) return answer(request)
    mostRunning = Math.max(mostRunning, ++running)
    // Keeps each request open for a timer turn: a second one sent meanwhile would raise
    // `mostRunning` to 2.
    await new Promise((resolve) => setTimeout(resolve))
    running--
    return answer(request)
  }
  const user = await authService.user
  const chain = server.seen.filter(isOfChain)
  expect(mostRunning).toBe(1)
  expect(chain.map(({ method, path }) => `${method} ${path}`)).toEqual([
    'GET tulan-status/is-logged-in',
    'GET tulan/user/self',
    'POST account',
    'GET tulan/managing-entity/mine',
    'GET tulan/managing-entity/users-mine',
  ])
  // The 13 digits are the time in milliseconds, which keeps the profile from being answered out of
  // a cache.
  expect(chain[1]!.query).toMatch(/^noCacheKey=\d{13}$/)
  expect(chain[2]!.body).toEqual({})
  expect(setUserLang).toHaveBeenCalledWith('en')
  expect(page.user).toBe(user)
  // `Dravenor` is the tenant's name for the application and wins over the server's `Tasmolinde`.
  expect(page).toMatchObject({ sidebarClosed: true, justLoggedIn: true, applicationName: 'Dravenor' })
  expect(document.title).toBe('Dravenor')
  expect(user?.hasPermission('USER_CREATE')).toBe(true)
  expect(user?.managingEntities[0]?.getUser('u1')).toEqual(own)
  expect(setOffline).not.toHaveBeenCalled()
  expect(await authService.getUser()).toBe(user)
})

it('keeps the tenant’s edition when the server tells its own later', async () => {
  const { authService, page } = await openPage()
  const userIsKnown = authService.user
  server.answer = async (request) => {
    // Holds the info back until the user is built. This can't lock up, because the build doesn't
    // wait for that answer.
    if (request.path === 'tulan-status/info') await userIsKnown
    return answer(request)
  }
  await userIsKnown
  // `page.appInfo` is set in the same synchronous run as the title, so once it is there a wrong
  // title would be there too.
  await vi.waitFor(() => expect(page.appInfo).toBeDefined())
  expect([page.applicationName, document.title]).toEqual(['Dravenor', 'Dravenor'])
})

describe('stored copies', () => {
  it('hold the answers without passwords, and serve a start without connection', async () => {
    await (
      await openPage()
    ).authService.user
    // `password` is gone while `passwordExpirationDate` stays: the removal must not catch every
    // key that merely starts alike.
    expect(kept('userProfile')).toEqual({
      ...profile,
      account: { _id: 'u1', name: 'Ayşe Demir', email: 'ayse@example.com', passwordExpirationDate: 5 },
    })
    expect(kept('permissionsMap')).toEqual({ USER_CREATE: true })
    expect(kept('managingEntities_mine')).toEqual([tenant])
    expect(kept('managingEntities_usersMine')).toEqual({ t1: [{ ...own, account: { _id: 'u1' } }] })

    // A gateway whose server is down is no better than no connection.
    for (const failure of [null, 503]) {
      answers = Object.fromEntries(Object.keys(good).map((path) => [path, failure]))
      const { authService, setOffline } = await openPage()
      const user = await authService.user
      expect(setOffline).toHaveBeenCalledWith(true)
      expect(user?.hasPermission('USER_CREATE')).toBe(true)
      expect(user?.getUser('u1')?.name).toBe('Ayşe Demir')
    }
  })

  it('are needed for that, the tenants’ both, and a user who has not signed out', async () => {
    loseConnection()
    const noCopy = 'No cached user profile available offline'
    // An owner without a stored profile is not enough to start.
    localStorage.setItem('sessionOwner', profile._id)
    await expect((await openPage()).authService.user).rejects.toThrow(noCopy)

    localStorage.setItem('userProfile', JSON.stringify(profile))
    localStorage.setItem('managingEntities_usersMine', '{}')
    // Now the profile is there but the owner is missing, as for a user who has signed out, and the
    // start fails just the same.
    localStorage.removeItem('sessionOwner')
    await expect((await openPage()).authService.user).rejects.toThrow(noCopy)

    localStorage.setItem('sessionOwner', profile._id)
    const user = await (await openPage()).authService.user
    // Only the users' half of the tenants' copy exists, so neither half is used. The user is built
    // without tenants and rights and marked incomplete.
    expect(user?.managingEntities).toEqual([])
    expect(user?.account.permissionsMap).toEqual({})
    expect(user?.isIncomplete).toBe(true)
  })

  it.each([401, 403, 500])('say nothing once the server answers %d', async (status) => {
    await (
      await openPage()
    ).authService.user
    // The stored copies from the first start are still there; a refusal must not fall back on
    // them, as a lost connection would.
    answers = { ...good, account: status, 'tulan/managing-entity/users-mine': status }
    const user = await (await openPage()).authService.user
    expect([user?.account.permissionsMap, user?.managingEntities]).toEqual([{}, []])
    // A 401 or 403 settles that the user has no such rights, whereas a 500 leaves it open and
    // marks the user incomplete.
    expect(user?.isIncomplete).toBe(status === 500)
    // Without a profile there is no user at all, so here the refusal fails the whole build.
    answers = { ...good, 'tulan/user/self': status }
    const { authService, page, setOffline } = await openPage()
    await expect(authService.user).rejects.toMatchObject({ status })
    expect(page.user).toBeUndefined()
    expect(setOffline).not.toHaveBeenCalled()
  })

  it('of another account are dropped', async () => {
    await (
      await openPage()
    ).authService.user
    // Another account signs in on the same device, and its rights and tenants can't be read. The
    // copies of `u1` would fill the gap if they were not dropped once the new profile is known.
    answers = { ...good, 'tulan/user/self': { ...profile, _id: 'u2' }, account: null }
    answers['tulan/managing-entity/mine'] = null
    const user = await (await openPage()).authService.user
    expect([user?.account.permissionsMap, user?.managingEntities]).toEqual([{}, []])
    expect(copies.map(kept)).toMatchObject([{ _id: 'u2' }, null, null, null])
  })

  it('go with the logout, and no late answer brings them back', async () => {
    const { authService } = await openPage()
    await authService.user
    // Not awaited: the answers arrive after `forget` has emptied the storage, and saving them then
    // must write nothing.
    const refreshing = authService.refreshManagingEntities()
    authService.forget()
    await refreshing
    expect(copies.map(kept)).toEqual([null, null, null, null])
  })
})

it('shares a running build and starts a new one only after a failure or when told', async () => {
  const { authService, page } = await openPage()
  answers['tulan/user/self'] = 500
  const first = authService.user
  // `getUser` joins the build that `user` began, so it fails with the same 500.
  await expect(authService.getUser()).rejects.toMatchObject({ status: 500 })
  answers = { ...good }
  const user = await authService.getUser()
  // `user` stays the page's first build even though that one failed; only `getUser` starts again.
  expect(authService.user).toBe(first)
  authService.clear()
  // After `clear` the first of the two calls starts a build and the second shares it.
  const [again, shared] = await Promise.all([authService.getUser(), authService.getUser()])
  expect(again).toBe(shared)
  expect(again).not.toBe(user)
  expect(page.user).toBe(again)
})

it('reads the tenants again and keeps them when that fails', async () => {
  const { authService, page } = await openPage()
  await authService.user
  // The failure is swallowed, and as the users are only requested after the tenants, nothing is
  // replaced by half.
  answers['tulan/managing-entity/mine'] = 500
  await authService.refreshManagingEntities()
  expect(page.user?.managingEntities).toMatchObject([{ name: 'Brackwater' }])
  answers['tulan/managing-entity/mine'] = [{ ...tenant, name: 'Brackwater Castings' }]
  // The tenants are replaced inside the same user object, so whoever holds it sees the new name.
  expect(await authService.refreshManagingEntities()).toBe(page.user)
  expect(page.user?.managingEntities).toMatchObject([{ name: 'Brackwater Castings' }])
})

it('changes only what is meant in the preferences, whatever was saved elsewhere since', async () => {
  const { authService, page } = await openPage()
  await authService.user
  const uiPreferences = { sidebarClosed: false }
  const close = () => authService.updatePreferences((newest) => ({ ...newest, uiPreferences }))
  const sent = () => server.seen.filter(({ path }) => path === 'tulan/user/update-user-preferences')
  // Without the newest preferences a save could overwrite those of another tab, so nothing is
  // sent.
  answers['tulan/user/self'] = 500
  expect(await close()).toBe(false)
  expect(sent()).toEqual([])

  // Stands for a change saved elsewhere since the page was opened. It must survive in the request
  // and in `page.user`, while `sidebarClosed` turns from true to false.
  const preferences = { ...profile.preferences, finishedProductTours: ['x'] }
  answers['tulan/user/self'] = { ...profile, preferences }
  answers['tulan/user/update-user-preferences'] = {}
  expect(await close()).toBe(true)
  expect(sent()).toMatchObject([{ method: 'POST', body: { finishedProductTours: ['x'], uiPreferences } }])
  expect(page.user!.preferences).toEqual({ finishedProductTours: ['x'], uiPreferences })
})

it('saves a new push token in the user’s record as it is by then', async () => {
  const { authService, pushTokens } = await openPage()
  const sent = () => server.seen.filter((request) => request.method === 'PUT')
  await authService.user
  // No token has changed here, so there is nothing to save.
  await authService.updateFirebaseTokenAfterPermissionGrant()
  expect(sent()).toEqual([])

  // Replaces the method on the shared object, through which `authService` calls it. Like the real
  // one it changes the user in place and tells by true that a save is needed.
  pushTokens.setUserToken = async (user) => {
    user.properties = { firebaseWebIds: ['old', 'new'] }
    return true
  }
  // The server's record has moved on since the page was opened, with another language and one role
  // fewer.
  const changed = { ...profile, languageId: 'tr', managingRoles: ['DOCTOR'] }
  answers['tulan/user/self'] = { ...changed, properties: { firebaseWebIds: ['old'], signature: 'x' } }
  await authService.updateFirebaseTokenAfterPermissionGrant()
  expect(sent()).toMatchObject([{ path: 'tulan/user/self' }])
  // The page's user contributes only the push ids; language, roles and `signature` come from the
  // newest record, so the save doesn't undo them.
  expect(sent()[0]!.body).toEqual({
    ...changed,
    properties: { firebaseWebIds: ['old', 'new'], signature: 'x' },
  })
})

it.each([
  [true, 'prod', 1],
  [true, 'test', 0],
  [false, 'prod', 0],
])(
  'with analytics %s on a %s server names the user %d times',
  async (analyticsEnabled, serverState, times) => {
    answers['tulan-status/info'] = { serverState }
    const { authService, analytics, clientConfig } = await openPage()
    // Has to be set before the user is asked for, since that begins the build.
    clientConfig.analyticsEnabled = analyticsEnabled
    const identify = vi.spyOn(analytics, 'identify')
    await authService.user
    // The build doesn't wait for `identify`, so a timer turn lets it finish, or shows that it made
    // no call.
    await new Promise((resolve) => setTimeout(resolve))
    const traits = {
      email: 'ayse@example.com',
      name: 'Ayşe Demir',
      mngEntityName: 'Brackwater',
      roles: 'DOCTOR,MANAGER',
    }
    expect(identify.mock.calls).toEqual(Array.from({ length: times }, () => ['u1', traits]))
  },
)

it('builds nobody on a page without sign-in', async () => {
  const { authService, page } = await openPage()
  page.allowsAnonymousSession = true
  expect(await authService.getUser()).toBeUndefined()
  // Not even the question whether someone is logged in is sent.
  expect(server.seen).toEqual([])
})
