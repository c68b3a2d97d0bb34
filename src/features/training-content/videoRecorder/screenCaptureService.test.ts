/*
 * Runs the capture service against the fake devices of `testMedia` and checks modes, recorded
 * tracks, timing, delivery and closing. The service is one object for the whole module, so
 * `fakeMedia` has to run before each test, and `teardown` afterwards clears the sources, mode and
 * callbacks that the next test would inherit. The clock starts at 0 and is moved by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { screenCaptureService as capture } from './screenCaptureService'
import { endSharing, FakeRecorder, fakeMedia, recordedTracks } from './testMedia'

vi.mock('../videoResource/videoResourceDurationService', () => ({
  // A fraction, so that the 65 expected further down shows the rounding.
  probeFileDurationSeconds: async () => 64.6,
}))

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  fakeMedia()
})
afterEach(() => {
  capture.teardown()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the mode follows the sources', async () => {
  await capture.enableCamera()
  expect(capture.getMode()).toBe('camera')
  expect(await capture.enableScreen()).toEqual({ displaySurface: 'window' })
  expect(capture.getMode()).toBe('bubble')
  capture.disableCamera()
  expect(capture.getMode()).toBe('screen')
  await capture.enableCamera()
  capture.disableScreen()
  expect([capture.getMode(), capture.getDisplaySurface()]).toEqual(['camera', undefined])
  capture.disableCamera()
  expect(capture.getMode()).toBeUndefined()
})

test('a recording has the picture of its mode, and one sound', async () => {
  await capture.enableScreen()
  capture.startRecording()
  expect(recordedTracks()).toEqual(['screen video', 'screen audio'])
  await capture.stopRecording()

  await capture.enableCamera()
  capture.startRecording()
  // With the camera beside the screen the mode is `bubble`: the picture comes from the canvas, and
  // the camera's microphone replaces the screen's sound.
  expect(recordedTracks()).toEqual(['canvas video', 'camera audio'])
  await capture.stopRecording()

  capture.setMode('camera')
  capture.startRecording()
  expect(recordedTracks()).toEqual(['camera video', 'camera audio'])
  await capture.stopRecording()

  capture.disableCamera()
  capture.startRecording()
  // The microphone went off with the camera, so the sound is the screen's again.
  expect(recordedTracks()).toEqual(['screen video', 'screen audio'])
})

test('the time of a pause is not counted', async () => {
  await capture.enableCamera()
  capture.startRecording()
  vi.setSystemTime(2000)
  capture.pause()
  vi.setSystemTime(9000)
  capture.resume()
  vi.setSystemTime(9500)
  // 2000 before the pause and 9500 - 9000 = 500 after it; the 7000 between them are left out.
  expect(capture.elapsedMs()).toBe(2500)
})

test('a screen that the browser stops sharing is still delivered as what it was', async () => {
  await capture.enableCamera()
  await capture.enableScreen()
  capture.setMode('screen')
  capture.startRecording()
  const whenEnded = vi.fn(() => capture.stopRecording('talk'))
  capture.onScreenEnded(whenEnded)
  endSharing()

  // The callback ran inside the event, so its promise is there already.
  const { file, durationSeconds, metadata } = await whenEnded.mock.results[0]!.value
  // The size is that of the word `video`, which the fake recorder delivers as its data.
  expect([file.name, file.type, file.size, durationSeconds]).toEqual(['talk.webm', 'video/webm', 5, 65])
  expect(metadata).toEqual({
    captureMode: 'SCREEN',
    bubbleEnabled: false,
    microphoneEnabled: true,
    maxCaptureHeight: 720,
    capturedWidth: 1280,
    capturedHeight: 720,
    mimeType: 'video/webm',
  })
  expect(capture.getMode()).toBe('camera')
  await expect(capture.stopRecording()).rejects.toThrow('not-recording')
})

test('a recording that loses its sources tells so and keeps what it has', async () => {
  await capture.enableCamera()
  capture.startRecording()
  const ended = new Promise<void>((resolve) => capture.onRecordingEnded(resolve))
  // Stops the recorder behind the service's back, as happens when all its tracks have ended.
  FakeRecorder.last.stop()
  await ended
  expect((await capture.stopRecording()).file.size).toBe(5)
})

test('a camera that is granted after the recorder was closed is turned off', async () => {
  const { camera } = fakeMedia()
  const asked = capture.enableCamera()
  // Comes before the granted stream is looked at, so `granted` finds another session.
  capture.teardown()
  await expect(asked).rejects.toThrow()
  expect(camera.tracks.map(({ readyState }) => readyState)).toEqual(['ended', 'ended'])
  expect(capture.hasCamera()).toBe(false)
})
