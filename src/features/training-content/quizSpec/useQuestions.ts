/*
 * Keeps the questions of a quiz screen in two layers: `stored`, as read from the server, and
 * `edited`, a complete replacement that exists only while something is unsaved. A question
 * confirmed in its form goes into `edited`; the screen's save then sends the questions, merges
 * their references into the quiz and makes the result the new `stored`. `storedSpec` is the quiz
 * to fall back to when editing ends, so both saving and removing have to keep it current.
 */
import { computed, shallowRef, watch } from 'vue'
import { createReference } from '@/core/records/references'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { openRecord } from '@/framework/records/recordDialog'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { isSameContent, mergeRecord } from '@/core/records/mergeRecord'
import { entityService, storeChanges, t, useRead } from '@/framework/recordScreen'
import { attempt } from '@/ui/attempt'
import { newOption, type Question, questionClass, type QuizSpec, quizSpecClass } from './quizSpec'

const withoutId = <Item extends { _id?: string }>(items: readonly Item[] = [], id?: string): Item[] =>
  items.filter(({ _id }) => _id !== id)

/**
 * The questions of the quiz around them. What is entered waits for the quiz to be saved; only a deletion
 * happens at once.
 */
export function useQuestions(screen: EntityDetail<QuizSpec>) {
  const { record } = screen
  // Fixed at the start: the key below stays false for a quiz that began as new, even after it has
  // been saved.
  const wasNew = screen.isNew
  /** Those that the server has. */
  const stored = useRead(
    () => !wasNew && record._id,
    (id) => entityService.queryList<Question>('question', { relatedQuizSpecIds: [id] }),
  )
  // An empty list instead of undefined lets `open` add the first question without a reload.
  if (wasNew) stored.data = []
  /** The whole list, while something in it is not saved yet. */
  const edited = shallowRef<Question[]>()
  const list = computed(() => edited.value ?? stored.data)
  /** The quiz without what is being typed. */
  let storedSpec = copyOf(record)

  /** Colleagues may have changed the other questions. */
  async function send(question: Question, relatedQuizSpecRef: Question['relatedQuizSpecRef']) {
    // Told apart by id: a question that `stored` doesn't know is created, a changed one is sent
    // along with its former state, and an equal one causes no request.
    const known = stored.data?.find(({ _id }) => _id === question._id)
    if (!known) return entityService.create<Question>('question', { ...question, relatedQuizSpecRef })
    return isSameContent(known, question) ? question : storeChanges('question', known, question)
  }

  /** Somebody else may have added some, or taken some out. */
  function followOthers({ questionRefs }: QuizSpec): void {
    // Sorted, so that a mere difference in order doesn't lead to a reload: b, a equals a, b.
    const idsOf = (all: readonly { _id?: string }[] = []) => all.map(({ _id }) => _id).toSorted()
    if (!isSameContent(idsOf(questionRefs), idsOf(stored.data))) void stored.reload()
  }

  useUnsavedWork(() => !!edited.value)
  watch(
    () => screen.beingEdited,
    (isEdited) => {
      if (isEdited) return
      // Leaving edit mode drops the unsaved list, and `list` shows `stored` again.
      edited.value = undefined
      record.questionRefs = storedSpec.questionRefs
    },
  )

  screen.register({
    order: 1,
    name: t('QUIZ.QUESTION.MULTIPLE_NAME'),
    changed: () => !!edited.value,
    async save(spec) {
      storedSpec = copyOf(spec)
      if (!edited.value) return followOthers(spec)
      const relatedQuizSpecRef = createReference(spec)
      // The answers keep the order of `edited`, whichever request ends first. If one fails, the
      // save rejects here and `edited` stays.
      const saved = await Promise.all(edited.value.map((question) => send(question, relatedQuizSpecRef)))
      // Takes three lists: the references known before, those after this save, and those now in
      // the quiz. Writing the saved ones straight into `spec` would lose any that only `spec` has.
      const { record: merged } = mergeRecord<Pick<QuizSpec, 'questionRefs'>>(
        { questionRefs: stored.data?.map((question) => createReference(question)) },
        { questionRefs: saved.map((question) => createReference(question)) },
        { questionRefs: spec.questionRefs },
      )
      spec.questionRefs = merged.questionRefs
      spec._class ??= quizSpecClass
      await entityService.update('quiz-spec', spec)
      // Has to precede `followOthers`, which compares the quiz with it; `list` also falls back to
      // it once `edited` is cleared.
      stored.data = saved
      edited.value = undefined
      followOthers(spec)
      storedSpec = copyOf(spec)
    },
  })

  async function open(question: Question): Promise<void> {
    // Without the others it would take their place. The page says that they could not be read.
    if (!list.value) await stored.reload()
    if (!list.value) return
    // The quiz has to be saved for it, which only its own form offers.
    if (!screen.beingEdited) await screen.edit()
    // The form gets a copy, so that typing in it leaves the list alone until it is confirmed.
    const confirmed = await openRecord<Question>({
      title: t('QUIZ.QUESTION.NAME'),
      screen: () => import('./QuestionForm.vue'),
      props: { question: copyOf(question) },
      escape: true,
    })
    if (!confirmed) return
    const known = list.value
    const index = known.findIndex(({ _id }) => _id === confirmed._id)
    // A new array either way, because a shallowRef doesn't notice changes inside one. With a and b
    // listed, a confirmed b has index 1 and is replaced; an unknown c gives -1 and is appended.
    edited.value = index < 0 ? [...known, confirmed] : known.with(index, confirmed)
  }

  async function remove(question: Question): Promise<void> {
    const { _id: id } = question
    if (stored.data?.some(({ _id }) => _id === id)) {
      const result = await entityService.deleteEntity('question', question)
      if (!result || !result.removed) return
      stored.data = withoutId(stored.data, id)
      // Copied before the references change, because `storeChanges` below needs the state before
      // and after.
      const before = copyOf(storedSpec)
      storedSpec.questionRefs = withoutId(storedSpec.questionRefs, id)
      record.questionRefs = storedSpec.questionRefs
      if (edited.value) edited.value = withoutId(edited.value, id)
      await storeChanges('quiz-spec', before, storedSpec)
    } else edited.value = withoutId(edited.value, id)
  }

  return {
    read: stored,
    // A getter, so that each access reads the current list and stays reactive.
    get list() {
      return list.value
    },
    add: () =>
      attempt(() =>
        open({
          _id: entityService.getNewIdSync(),
          ownerId: record.ownerId,
          _class: questionClass,
          type: questionClass,
          choiceType: 'SINGLE',
          relatedQuizSpecRef: createReference(record),
          options: [newOption(), newOption()],
        }),
      ),
    edit: (question: Question) => attempt(() => open(question)),
    remove: (question: Question) => attempt(() => remove(question)),
  }
}
