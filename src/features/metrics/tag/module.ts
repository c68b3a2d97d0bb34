import { defineModule, section } from '@/framework/declaration/defineModule'
import { addedKind } from '@/framework/fields/fieldKinds'

export default defineModule({
  sections: [
    section('record.fields', () => import('./RecordTags.vue'), {
      module: 'TAG',
      // Until there is an input for tags, those that a record has are only shown.
      when: ({ screen, record }) =>
        screen.place !== 'part' &&
        screen.implements('Taggable') &&
        (!!addedKind('tagging') || !!(record as { tags?: unknown[] }).tags?.length),
    }),
  ],
})
