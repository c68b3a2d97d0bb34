// @vitest-environment node
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { brotliCompressSync, gzipSync } from 'node:zlib'
import { afterAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { useServer } from './testing/testServer.ts'

/**
 * secret.txt lies beside dist, not in it, so a path that climbs out of dist would find a real file
 * and fail the 404 check below.
 */
const folder = mkdtempSync(join(tmpdir(), 'demo-dist-'))
const distFolder = join(folder, 'dist')
mkdirSync(join(distFolder, 'assets'), { recursive: true })
writeFileSync(join(folder, 'secret.txt'), 'secret')
writeFileSync(join(distFolder, 'login.html'), '<title>Login</title>')
writeFileSync(join(distFolder, 'sw.js'), '// worker')
/**
 * Twelve characters, line break included, times 200 make the 2400 that the first test expects.
 */
const code = 'const x = 1\n'.repeat(200)
writeFileSync(join(distFolder, 'assets/main-1a2b.js'), code)
writeFileSync(join(distFolder, 'assets/main-1a2b.js.br'), brotliCompressSync(code))
writeFileSync(join(distFolder, 'assets/main-1a2b.js.gz'), gzipSync(code))
afterAll(() => rmSync(folder, { recursive: true }))

const server = useServer({ distFolder })

test('hands out the pages, each kept as long as it stays true', async () => {
  const client = server.newClient()
  const login = await client.send('GET', 'login')
  expect(login.data).toContain('Login')
  expect(login.headers.get('cache-control')).toBe('no-cache')
  expect(login.headers.get('content-security-policy')).toContain("frame-ancestors 'self'")
  // The location can be read only because the client does not follow the redirect.
  expect((await client.send('GET', '')).headers.get('location')).toBe('/main')
  expect((await client.send('GET', 'sw?device=mobile')).headers.get('content-type')).toContain('javascript')

  const script = await client.send('GET', 'assets/main-1a2b.js')
  expect(script.headers.get('cache-control')).toContain('immutable')
  expect(script.data).toHaveLength(2400)

  // A folder, an encoded slash, encoded dots and a null byte must all end in 404, not in a listing
  // or a server error. Comparing pairs puts the path into the message when one fails.
  for (const path of ['nothing', 'assets', '..%2fsecret.txt', '%2e%2e/secret.txt', '%00']) {
    expect([path, (await client.send('GET', path)).status]).toEqual([path, 404])
  }
})

// The first row shows that br wins over gzip when both are accepted. In the second, q=0 rules br
// out although it is listed.
test.each([
  ['gzip, deflate, br', 'br'],
  ['gzip, br;q=0', 'gzip'],
  ['identity', null],
])('a browser that accepts "%s" gets the file as %s', async (accepted, encoding) => {
  const headers = { 'Accept-Encoding': accepted }
  const answer = await fetch(`${server.get().url}/assets/main-1a2b.js`, { headers })
  expect(answer.headers.get('content-encoding')).toBe(encoding)
  // fetch has already undone the encoding, so the text must equal the source in each case.
  expect(await answer.text()).toBe(code)
})

test('a rule makes requests fail, wait or vanish, and what was sent can be read', async () => {
  const client = await server.signIn('safety')
  const control = server.get().control!
  // With times: 1 the rule is used up by the first request, so the second one below gets its
  // normal 200.
  control.addRule({ path: 'tulan/zone/*', method: 'POST', status: 500, body: { Def: 'X' }, times: 1 })
  expect(await client.post('tulan/zone/query', { name: 'a' })).toMatchObject({
    status: 500,
    data: { Def: 'X' },
  })
  expect((await client.post('tulan/zone/query', {})).status).toBe(200)
  // Only the failed request carried this body, so this shows that requests answered by a rule are
  // recorded too.
  expect(control.requests).toContainEqual(
    expect.objectContaining({ method: 'POST', path: 'tulan/zone/query', body: { name: 'a' } }),
  )

  // This rule comes in over HTTP and has no times, so it holds until the reset.
  await client.send('POST', 'control/rules', [{ path: 'tulan/zone/query', vanish: true }])
  await expect(client.post('tulan/zone/query', {})).rejects.toThrow('fetch failed')
  await client.send('POST', 'control/reset', {})
  // The same client still gets 200, so its session outlives a plain reset.
  expect((await client.post('tulan/zone/query', {})).status).toBe(200)
})

test.each([{ vanish: true }, { status: 504 }])('the work is done, and the answer lost: %o', async (loss) => {
  const client = await server.signIn('safety')
  const { control, store } = server.get()
  // Each case names its zone after its own loss, so the count below cannot mix up the two.
  const name = JSON.stringify(loss)
  control!.addRule({ path: 'tulan/zone', method: 'POST', done: true, times: 1, ...loss })
  // A vanished answer rejects and becomes undefined, which equals the missing loss.status; the
  // other case compares 504 with 504.
  const answer = await client.post('tulan/zone', { name }).catch(() => undefined)
  expect(answer?.status).toBe(loss.status)
  expect(store.all('zone').filter((zone) => zone.name === name)).toHaveLength(1)
})

test('signed-in pages hear what is broadcast', async () => {
  const address = `${server.get().url.replace('http', 'ws')}/wsatmosphere`
  const refused = new WebSocket(address)
  // Without a cookie the handshake itself is refused, and ws reports the status in its error.
  await expect(new Promise((_resolve, reject) => refused.on('error', reject))).rejects.toThrow('401')

  const { cookie } = await server.signIn('safety')
  const page = new WebSocket(address, { headers: { cookie } })
  await new Promise((resolve) => page.on('open', resolve))
  // The listener must be in place before the broadcast, or the message could pass unheard.
  const heard = new Promise((resolve) => page.on('message', (data) => resolve(JSON.parse(String(data)))))
  server.get().broadcast({ type: 'X' })
  expect(await heard).toEqual({ type: 'X' })
  page.close()
})
