/*
 * Mounts the QR reader with a stubbed camera and detector, and checks that scanning outlives tries
 * that bring no code.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import QrCode from './QrCode.vue'
import { qrDetector } from './qrDetector'

// Without a factory, `qrDetector` returns undefined until the test gives it a detector.
vi.mock('./qrDetector')
afterEach(() => vi.useRealTimers())

// The first try finds nothing, the second rejects, and from the third on each gives 'A1', yet just
// one 'read' may be emitted.
test('the camera goes on reading after a moment without a picture', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => new MediaStream() } })
  vi.spyOn(HTMLVideoElement.prototype, 'play').mockResolvedValue()
  Object.defineProperty(HTMLVideoElement.prototype, 'videoWidth', { value: 1280, configurable: true })
  const detect = vi.fn<() => Promise<{ rawValue: string }[]>>()
  detect.mockResolvedValue([{ rawValue: 'A1' }])
  detect.mockResolvedValueOnce([]).mockRejectedValueOnce(new DOMException('No frame', 'InvalidStateError'))
  vi.mocked(qrDetector).mockResolvedValue({ detect })

  const reader = mount(QrCode, { global: { plugins: [vuetify, texts] } })
  await flushPromises()
  await vi.advanceTimersByTimeAsync(1000)
  expect(reader.emitted('read')).toEqual([['A1']])
})
