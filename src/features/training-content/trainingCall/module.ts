/*
 * Offers the training call button among a record's actions, provided that one of two modules is
 * there.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('record.actions', () => import('./TrainingCallButton.vue'), {
      module: { anyOf: ['REMOTE_TRAINING', 'VELSHARE_TRAINING'] },
      permission: everybody,
      // Every condition has to hold: a custom training that is being viewed, may be modified, is
      // remote and isn't archived.
      when: ({ screen, record }) =>
        screen.address === 'custom-training-spec' &&
        screen.isViewed &&
        screen.modificationAuthorization === 'AUTHORIZED' &&
        !!(record as { remoteTraining?: boolean }).remoteTraining &&
        !record.archived,
    }),
  ],
})
