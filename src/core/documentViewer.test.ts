/*
 * Checks which source `showDocument` hands to the media dialog and whether it calls it a video.
 * The dialog is mocked, so the tests look only at its arguments. The resource loader is state
 * shared between tests, which is why it is replaced after each one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { showMedia } from '@/ui/dialogs/dialogs'
import { clientConfig } from './config'
import { registerResourceLoader, showDocument } from './documentViewer'

// Vitest moves this call above the imports, so the viewer already gets the mocked `showMedia`.
vi.mock('@/ui/dialogs/dialogs', () => ({ showMedia: vi.fn() }))
afterEach(() => {
  // Puts in a loader that returns the address unchanged, so that `blob:1` can't leak into another
  // test.
  registerResourceLoader(async (address) => address)
  vi.clearAllMocks()
})

const rest = `${clientConfig.restBaseUrl}/tulan`

// The token `t/1` must arrive as `t%2F1`, or its slash would split the path. A video is known by
// its MIME type, by the flag, or by the type inside a data address.
test.each([
  [{ document: 'a1' }, `${rest}/resource/binary-resource/a1`, false],
  [{ document: 'a1', tokenId: 't/1' }, `${rest}/tokened-content/t%2F1/managed-resource/data/a1`, false],
  [{ document: 'a1', mimeType: 'video/webm' }, `${rest}/resource/binary-resource/a1`, true],
  [{ document: 'a1', video: true }, `${rest}/resource/binary-resource/a1`, true],
  [{ document: 'data:image/png;base64,AA' }, 'data:image/png;base64,AA', false],
  [{ document: 'data:video/mp4;base64,AA' }, 'data:video/mp4;base64,AA', true],
])('%j', async (viewed, source, video) => {
  await showDocument(viewed)
  expect(showMedia).toHaveBeenCalledWith(expect.objectContaining({ source, video }))
})

test('a loader turns stored documents into what the page can show, and leaves data alone', async () => {
  const loader = vi.fn(async () => 'blob:1')
  registerResourceLoader(loader)
  await showDocument({ document: 'a1' })
  expect(showMedia).toHaveBeenCalledWith(expect.objectContaining({ source: 'blob:1' }))
  await showDocument({ document: 'data:image/png;base64,AA' })
  // Still one call after two documents: a data address carries its own content, so the loader
  // isn't asked for it.
  expect(loader).toHaveBeenCalledOnce()
})
