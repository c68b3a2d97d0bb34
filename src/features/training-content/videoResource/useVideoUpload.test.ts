/*
 * Runs an upload in an effect scope with the service mocked and checks that its progress emits
 * `activity`.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { events } from '@/ui/events'
import { startUpload, type UploadProgress } from './bunnyVideoUploadService'
import { useVideoUpload } from './useVideoUpload'

vi.mock('./bunnyVideoUploadService', () => ({ startUpload: vi.fn<typeof startUpload>() }))
// 3000 seconds are 50 minutes, below the limit of 60, so the upload goes ahead.
vi.mock('./videoResourceDurationService', () => ({ probeFileDurationSeconds: async () => 3000 }))

it('whoever waits for a long upload counts as being there', async () => {
  const onActivity = vi.fn<() => void>()
  events.on('activity', onActivity)
  vi.mocked(startUpload).mockImplementation((_file, { onProgress }) => {
    onProgress!({ percent: 40 } as UploadProgress)
    return new Promise(() => {})
  })
  const upload = effectScope().run(() => useVideoUpload({ describe: () => ({}), onDone: () => {} }))!
  // Not awaited: the mocked upload never settles, so neither does `send`.
  void upload.send(new File(['x'], 'long.mp4'))
  await vi.waitFor(() => expect(upload.progress?.percent).toBe(40))
  expect(onActivity).toHaveBeenCalled()
})
