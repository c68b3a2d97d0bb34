/*
 * Checks how sufficiency results become entries, which buttons a training's card offers, and how
 * watching videos leads on to the quiz. The components are mounted with real English texts, while
 * the router's `go` and the video player are replaced. The tests can therefore report a video as
 * watched by emitting the player's event, and read the page change from the calls of `go`.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { events } from '@/ui/events'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { TrainingSufficiencyResult, VideoResource } from '../onlineTraining'
import LoggingVideoPlayer from '../player/LoggingVideoPlayer.vue'
import type { Trainee } from '../trainee'
import { listUncompletedTrainingEntries } from './requiredTrainingEntryLists'
import RequiredTrainingsPerformer from './RequiredTrainingsPerformer.vue'
import WatchRequiredTrainingVideos from './WatchRequiredTrainingVideos.vue'

/**
 * `vi.mock` is moved above the imports, so the function that its factory uses has to be hoisted as
 * well.
 */
const { go } = vi.hoisted(() => ({ go: vi.fn<(state: string, params: object) => Promise<boolean>>() }))
vi.mock('@/framework/router/router', () => ({ go }))
// The expectations below compare button labels, which need the real texts.
beforeAll(() => useRealTexts('en'))

/**
 * The stub plays nothing, but still takes props and can emit `complete`.
 */
const global = { plugins: [vuetify, texts], stubs: { LoggingVideoPlayer: true } }
const employee: Trainee = { kind: 'employeeToken', tokenId: 'k1' }
const quizInfo = { quizSpecRef: { _id: 'q1' }, numberOfQuestion: 3 }
/**
 * Has a `_class` but no `type`; the reference expected at the end takes its type from there.
 */
const spec = { _id: 's1', _class: '.CustomTrainingSpec', name: 'Work at height', quizInfo }

test('results become one list, trainings before courses', () => {
  const one = {
    uncompletedTrainingSpecs: [{ _id: 's1', type: 'own' }, null, { _id: 's2', _class: '.Spec' }],
    uncompletedLmsCourses: [{ _id: 'c1' }],
  }
  const other = { uncompletedTrainingSpecs: [{ _id: 's3' }] }
  // Null stands both among the results and among the contents of one; neither may yield an entry.
  const entries = listUncompletedTrainingEntries([one, null, other])
  expect(
    entries.map(({ spec, channel, sufficiency }) => [spec._id, spec.type, channel, sufficiency]),
  ).toEqual([
    ['s1', 'own', 'videoList', one],
    ['s2', '.Spec', 'videoList', one],
    ['c1', 'com.halvestor.tulan.model.lms.spec.LmsCourse', 'lms', one],
    ['s3', 'com.halvestor.tulan.model.training.CustomTrainingSpec', 'videoList', other],
  ])
  // An answer that isn't a list counts as an empty one.
  expect(listUncompletedTrainingEntries({} as never)).toEqual([])
})

// Each row gives the name of the case, the result and the labels in the order of the buttons. A
// quiz that is required but not open yet is expected as a disabled button, marked "(off)"; a
// course shows no quiz button even where one is required.
test.each<[string, TrainingSufficiencyResult, string[]]>([
  [
    'unseen',
    { uncompletedTrainingSpecs: [spec], quizRequired: true },
    ['Watch the training', 'Start the quiz (off)'],
  ],
  [
    'seen',
    { uncompletedTrainingSpecs: [spec], quizRequired: true, videosCompleted: true },
    ['Watch again', 'Start the quiz'],
  ],
  ['without a quiz', { uncompletedTrainingSpecs: [spec] }, ['Watch the training']],
  ['done', { completedTrainingSpecs: [spec], quizRequired: true }, ['Watch again', 'Retake the quiz']],
  ['a course', { uncompletedLmsCourses: [spec], quizRequired: true }, ['Open the course']],
])('the card of a training that is %s', (_case, result, labels) => {
  const page = mount(RequiredTrainingsPerformer, { props: { results: [result], trainee: employee }, global })
  const buttons = page.findAll('button')
  // An attribute that is absent reads as undefined, whereas a disabled button has one, even if it
  // is empty.
  const shown = buttons.map((one) => one.text() + (one.attributes('disabled') === undefined ? '' : ' (off)'))
  expect(shown).toEqual(labels)
})

test('a watched video moves to the others, and after the last one the quiz opens', async () => {
  const refreshed = vi.fn<() => void>()
  events.on('refresh-trainings', refreshed)
  const neededResources = ['a', 'b', 'c'].map((_id) => ({ _id, name: _id }))
  const result = {
    relatedSpec: spec,
    neededResources,
    completedResourcesList: [{ _id: 'd' }],
    quizRequired: true,
  }
  const page = mount(WatchRequiredTrainingVideos, { props: { result, trainee: employee }, global })
  // One string for each section, made of the ids of its players: "ac" and "db" mean that a and c
  // are still to be watched, and that d and b are done.
  const videos = () =>
    page.findAll('section').map((section) => {
      const players: VueWrapper[] = section.findAllComponents(LoggingVideoPlayer)
      return players.map((player) => (player.props() as { video: VideoResource }).video._id).join('')
    })
  async function watch(id: string) {
    const player = page.findAllComponents(LoggingVideoPlayer).find((one) => one.props('video')._id === id)!
    player.vm.$emit('complete', { resource: player.props('video') })
    // Lets the handlers and the rendering finish before the page is read again.
    await flushPromises()
  }

  await watch('b')
  expect(videos()).toEqual(['ac', 'db'])
  // Watching d once more moves nothing, but still announces a refresh, which makes two calls after
  // b and d.
  await watch('d')
  expect(videos()).toEqual(['ac', 'db'])
  expect(refreshed).toHaveBeenCalledTimes(2)
  expect(page.text()).not.toContain('Start the quiz')
  await watch('a')
  await watch('c')
  // With nothing left to watch only one section remains, in the order in which the videos were
  // completed.
  expect(videos()).toEqual(['dbac'])

  // Taken by position: the quiz comes first, the way back to the trainings second.
  const [start, home] = page.findAll('button')
  await start!.trigger('click')
  const relatedEntityRef = { _id: 's1', type: '.CustomTrainingSpec', name: 'Work at height' }
  expect(go).toHaveBeenLastCalledWith('employee-quiz', {
    quizInfo: { ...quizInfo, relatedEntityRef },
    tokenId: 'k1',
  })
  await home!.trigger('click')
  expect(go).toHaveBeenLastCalledWith('employee-training', { tokenId: 'k1' })
})
