/*
 * Seeds two templates of job documents at the first site from a small text table. A row gives the
 * name, the author and the documents, and each document is matched to its Turkish category. The
 * scope is not in the table but comes from the category.
 */
import { defineArea } from '../../areas.ts'
import { userRef } from '../../seed/accounts.ts'
import { at } from '../../seed/random.ts'
import { rowsOf } from '../../seed/table.ts'
import { documentCategoriesIn } from '../general/systemLists.ts'

const path = 'user-saved-info-template'

/** Name, who made it, then category, scope and sub-category of each document. */
const templates = rowsOf(`
  Yüksekte çalışma | admin | RC121 | RC122 | RC101 | RC102 | RC103 | RC105/İskele kurulumu | RC111
  Temizlik işleri | safety | RC121 | RC101 | RC102 | RC103`)

/**
 * A category scope that is not listed here falls back to `PER_JOB`.
 */
const scopes: Record<string, string> = { PERSON: 'PER_EMPLOYEE', EQUIPMENT: 'PER_MACHINERY' }

export default defineArea({
  // One template is changed by the request that makes a new one.
  changedByPost: [path],
  seeds: {
    documentTemplates: {
      fill({ samples, sites }) {
        const categories = documentCategoriesIn('tr')
        for (const [index, [name, author = '', ...documents]] of templates.entries())
          samples.add(path, sites[0], {
            _class:
              'com.halvestor.tulan.model.template.subcontractor.CustomSubcontractorJobDocumentsTemplate',
            name,
            createdByRef: userRef(author),
            creationDate: at(90 - index * 20),
            requiredDocumentCategories: documents.map((document) => {
              // `RC105/İskele kurulumu` gives an id and a sub-category; plain `RC121` leaves the
              // second part undefined, and the key `subCategory` is then omitted.
              const [id, subCategory] = document.split('/')
              // The id must exist among the categories, since the next lines read its scope.
              const category = categories.find(({ _id }) => _id === id)!
              return {
                requiredDocumentScope: scopes[category.categoryScope] ?? 'PER_JOB',
                category,
                ...(subCategory && { subCategory }),
              }
            }),
          })
      },
    },
  },
})
