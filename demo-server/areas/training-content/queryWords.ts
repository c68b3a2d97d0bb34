/*
 * Registers the words for queries on questions, quizzes and video events.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    question: ['relatedQuizSpecIds'],
    quiz: ['relatedEntityIds', 'relatedActorIds'],
    'video-event': ['videoIds', 'sessionIds', 'completed'],
  },
})
