/*
 * Tests the composable together with the real capture service on fake media, by the calls a dialog
 * would make and the state it would see. `openRecorder` runs it in the scope of the current test.
 * Stopping that scope closes the recorder, which also tears down the service that the tests share.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { events } from '@/ui/events'
import { screenCaptureService as capture } from './screenCaptureService'
import { endSharing, fakeMedia } from './testMedia'
import { useVideoRecorder } from './useVideoRecorder'

vi.mock('@/framework/records/lifeCycle/unsavedWork', () => ({ useUnsavedWork: () => {} }))
vi.mock('../videoResource/videoResourceDurationService', () => ({ probeFileDurationSeconds: async () => 65 }))

let scope = effectScope()
beforeEach(() => {
  fakeMedia()
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.unstubAllGlobals()
})

function openRecorder(autoDeliver = false) {
  const open = ref(true)
  const onRecorded = vi.fn()
  const onClosed = vi.fn()
  // Needs a scope, since the composable closes itself when its scope is disposed.
  const recorder = scope.run(() => useVideoRecorder({ open, autoDeliver, onRecorded, onClosed }))!
  return { open, onRecorded, onClosed, recorder }
}

test('when sharing ends, a recording goes on with the camera, or is finished without one', async () => {
  const { recorder, onRecorded } = openRecorder()
  await capture.enableCamera()
  await capture.enableScreen()
  await recorder.toggleRecording()
  endSharing()
  // Holds without waiting, because the service changes the mode and calls back within the event.
  expect([capture.isRecording(), capture.getMode()]).toEqual([true, 'camera'])
  recorder.stop()
  // The few bytes of the fake file round to 0 KB, and the 65 seconds of the mocked probe read
  // 01:05.
  await vi.waitFor(() => expect(recorder.finished.value?.fileMeta).toBe('0 KB · 01:05'))

  capture.disableCamera()
  await capture.enableScreen()
  await recorder.toggleRecording()
  expect(recorder.finished.value).toBeUndefined()
  // No camera is left to go on with, so the recording is finished and delivered as the second one.
  endSharing()
  await vi.waitFor(() => expect(onRecorded).toHaveBeenCalledTimes(2))
})

test('only a picture that is drawn can change while it is recorded', async () => {
  const { recorder } = openRecorder()
  const available = () => (['camera', 'screen', 'bubble'] as const).filter(recorder.isAvailable)
  await capture.enableCamera()
  await capture.enableScreen()
  await recorder.toggleRecording()
  // Both sources were on at the start, so the mode was `bubble` and the picture is drawn.
  expect(available()).toEqual(['camera', 'screen', 'bubble'])
  recorder.stop()
  // Waits until the file is finished; the sources are still on after that.
  await vi.waitFor(() => expect(recorder.canStart.value).toBe(true))
  recorder.chooseMode('camera')
  await recorder.toggleRecording()
  // The camera's own stream is recorded now, and that can't turn into another picture.
  expect(available()).toEqual(['camera'])
})

test('a recording for a form stays in view, and ends with the page or with its delivery', async () => {
  const left = openRecorder(true)
  await capture.enableCamera()
  await left.recorder.toggleRecording()
  left.open.value = false
  // The watcher has set `open` back to true within the assignment above.
  expect([left.open.value, capture.isRecording()]).toEqual([true, true])
  events.emit('state-change-start', { state: 'zones', params: {} })
  expect([left.open.value, capture.isRecording(), capture.hasCamera()]).toEqual([false, false, false])
  // Leaving the page drops the recording, and a dropped one is not handed over.
  expect(left.onRecorded).not.toHaveBeenCalled()

  const { recorder, onRecorded, onClosed } = openRecorder(true)
  await capture.enableCamera()
  await recorder.toggleRecording()
  recorder.stop()
  await vi.waitFor(() => expect(onClosed).toHaveBeenCalledOnce())
  expect(onRecorded).toHaveBeenCalledOnce()
  expect(capture.hasCamera()).toBe(false)
})
