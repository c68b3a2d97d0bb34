/*
 * Stamps the managed resources that have no `transferDate` with the current time and tells the
 * user how many there were. The stamp is all that the transfer does here, so a repeated call
 * counts only documents added since.
 */
import { defineArea } from '../../areas.ts'
import type { StoredRecord } from '../../records/store.ts'

interface Document extends StoredRecord {
  /** When it was handed over. */
  transferDate?: number
}

export default defineArea({
  routes(app, { store }) {
    app.get('/tulan/document-transfer/start-document-transfer', (c) => {
      const { records, user } = c.var
      records.demand('UI_GENERAL_MODIFY')
      const path = 'resource/managed-resource'
      const waiting = records.all<Document>(path).filter(({ transferDate }) => !transferDate)
      store.putAll(
        path,
        waiting.map((document) => ({ ...document, transferDate: Date.now() })),
      )
      // `waiting` was taken before the write, so its length is still the number of documents just
      // stamped.
      const [turkish, english] = waiting.length
        ? [`${waiting.length} doküman aktarılıyor.`, `Documents being transferred: ${waiting.length}`]
        : ['Aktarılacak yeni doküman yok.', 'There are no new documents to transfer.']
      return c.json({ message: user.languageId.toLowerCase() === 'tr' ? turkish : english })
    })
  },
})
