import { onBeforeUnmount, watch } from 'vue'
import { stored } from '@/core/storage'
import type { Quiz } from '@/features/training-content'

/**
 * Keeps the quiz that a trainee is answering on the device, for a phone that closes the page meanwhile. Whoever
 * leaves the step has given it up. Answers with what an earlier visit has kept.
 */
export function useBegunQuiz(id: string | null, answered: () => Quiz | false | undefined): Quiz | undefined {
  if (!id) return undefined
  const kept = stored<Quiz>(`lmsQuiz.${id}`)
  const begun = kept.load()
  watch(
    answered,
    (quiz) => {
      if (!quiz) return kept.purge()
      // Their addresses have the token of the link.
      const questionsWithAnswers = quiz.questionsWithAnswers?.map((entry) => ({
        ...entry,
        imageSrc: undefined,
      }))
      kept.save({ ...quiz, questionsWithAnswers })
    },
    { deep: true },
  )
  onBeforeUnmount(kept.purge)
  return begun
}
