// @vitest-environment node
import { expect, test } from 'vitest'
import { companyId } from '../../seed/companies.ts'
import { samplePhoto } from '../../seed/drawings.ts'
import { type Client, useServer } from '../../testing/testServer.ts'

const server = useServer()
const documents = 'tulan/resource/managed-resource'

/**
 * Sends the form that `readForm` expects: the fields as JSON in `data` and the file in `resource`.
 * The cookie makes the upload the client's own.
 */
async function upload(client: Client, name: string, type: string, fields: object) {
  const form = new FormData()
  form.append('data', JSON.stringify({ _class: '.BinaryResource', ...fields }))
  // The bytes are those of a sample photo whatever the type says, as the server goes by the name
  // and type it is told.
  form.append('resource', new File([new Uint8Array(samplePhoto(1))], name, { type }))
  const answer = await fetch(`${server.get().url}/rest/tulan/resource/binary-resource`, {
    method: 'POST',
    headers: { cookie: client.cookie },
    body: form,
  })
  return (await answer.json()) as { _id: string; name: string }
}

test('a photo of a record is stored, found, shown and deleted with its file', async () => {
  const client = await server.signIn('safety')
  // An id of the right length is enough here; no zone with it is stored.
  const owner = { _id: 'a'.repeat(24), type: 'ZONE' }
  const companyRef = { _id: companyId('metal'), type: 'COMPANY' }
  const { _id } = await upload(client, 'Kazan.png', 'image/png', { ownerEntityRefs: [owner], companyRef })

  const found = await client.post(`${documents}/query`, { entityIds: [owner._id], image: true, sort: true })
  // The extension and `image` weren't sent. They are derived from the name and the type of the
  // file.
  expect(found.data).toMatchObject({ list: [{ _id, name: 'Kazan.png', extension: 'png', image: true }] })
  const picture = 'tulan/resource/binary-resource'
  expect((await client.get(`${picture}/thumbnail/${_id}`)).headers.get('content-type')).toBe('image/png')
  expect((await client.get(`${picture}/query-exists-by-owner-entity/medium/${owner._id}`)).data).toEqual({
    exists: true,
  })
  // `image` is sent along to show that this change leaves it alone: it is still true below.
  await client.put(`${documents}/update-dates`, [
    { _id, name: 'Kazan dairesi', documentDate: 5, image: false },
  ])
  expect((await client.get(`${documents}/${_id}`)).data).toMatchObject({
    name: 'Kazan dairesi',
    documentDate: 5,
    image: true,
  })

  // Both get the same 404 as for a file that doesn't exist, so the answer doesn't tell that there
  // is one.
  for (const account of ['plant', 'employee'])
    expect((await (await server.signIn(account)).get(`${picture}/${_id}`)).status).toBe(404)
  expect((await client.delete(`${documents}/${_id}`)).data).toEqual({ removed: true })
  // Comes last, since the checks above need the file.
  expect((await client.get(`${picture}/${_id}`)).status).toBe(404)
})

test('what could run in the page is only ever downloaded', async () => {
  const client = await server.signIn('safety')
  // An SVG counts as an image, yet it isn't among the types shown in the page.
  const { _id } = await upload(client, 'x.svg', 'image/svg+xml', {})
  const { headers } = await client.get(`tulan/resource/binary-resource/${_id}`)
  expect(headers.get('content-disposition')).toMatch(/^attachment/)
  expect(headers.get('content-type')).toBe('application/octet-stream')
})
