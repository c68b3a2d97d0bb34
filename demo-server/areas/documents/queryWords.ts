/*
 * Lists further words for queries of `resource/managed-resource`, from `image` to
 * `includeMediumImage`.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'resource/managed-resource': [
      'image',
      'mimeType',
      'includeTemporary',
      'includeBinaryData',
      'includeThumbnails',
      'includeMediumImage',
    ],
  },
})
