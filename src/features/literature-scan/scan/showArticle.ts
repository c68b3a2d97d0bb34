import { clientConfig } from '@/core/config'
import { showPdf } from '@/features/lms'
import { openDialog } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import ArticlePeek from './ArticlePeek.vue'
import { articleIdOf, isPublicArticle } from './review'
import type { LiteratureScan, MatchedDocument } from './scan'

const stored = (...path: string[]) =>
  [clientConfig.restBaseUrl, 'tulan', 'crawl-result', ...path.map(encodeURIComponent)].join('/')

/** Opens an article of the public database in a new window, and a stored one above the page. */
export async function showArticle(article: MatchedDocument, scan: LiteratureScan): Promise<void> {
  if (!isPublicArticle(article, scan))
    return showPdf({ source: stored('pdf', article.id), title: article.name ?? '' })
  const id = articleIdOf(article)
  if (!id) return myalert('pop-error', t('LITERATURE_SCAN.NO_ARTICLE_ID'))
  const database = new URL(import.meta.env.VITE_ARTICLE_DATABASE as string, document.baseURI)
  window.open(database.href + id, '_blank', 'noopener')
}

/** A picture of the first page, which is there at once. */
export const peekAtArticle = async ({ id, name }: MatchedDocument): Promise<void> =>
  openDialog(ArticlePeek, { source: stored(id, 'thumbnail'), name })
