/*
 * Finds rows inside the nested data of assessments and marks them completed. An action refers to a
 * row by its code and by the form that it was made in, so both lookups first move on to the
 * revision in force. The list of open rows and the route that completes one share this path.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'

type Row = { code?: string; completed?: boolean; dangers?: { value?: string } }

/**
 * Searches headers and lists depth first. An object with a completed field is a row, and the
 * search doesn't go into its answers.
 */
function findRow(stored: unknown, code: string): Row | undefined {
  if (!stored || typeof stored !== 'object') return undefined
  if ('completed' in stored) return (stored as Row).code === code ? (stored as Row) : undefined
  for (const member of Object.values(stored)) {
    const row = findRow(member, code)
    if (row) return row
  }
  return undefined
}

/** An action names the revision that it was made in; its row lives on in the latest one. */
function latestRevisionOf(records: Records, id: string): StoredRecord | undefined {
  // A form that isn't archived is its own latest revision. For an archived one, the revision not
  // archived with the same original is taken; a form without originalEntityId counts as the
  // original itself.
  const form = records.find('form', id)
  if (!form?.archived) return form
  return records
    .all('form')
    .find((other) => !other.archived && other.originalEntityId === (form.originalEntityId ?? id))
}

/** The rows of assessments that an action stems from and that are not completed. */
export const openRowsOf = (records: Records, action: StoredRecord) =>
  ((action.stemmingEntityRefs ?? []) as (Reference & { parentId?: string })[]).flatMap(
    ({ _id, parentId, type }) => {
      // References to whole forms and to other records give no row and drop out.
      const form = type?.endsWith('.FormInputItem') ? latestRevisionOf(records, String(parentId)) : undefined
      const row = findRow(form?.data, _id)
      return row && !row.completed ? { _id, name: row.dangers?.value, uniqueName: form!.uniqueName } : []
    },
  )

export default defineArea({
  routes(app, { store }) {
    app.get('/tulan/form/:id{[0-9a-f]{24}}/:code/complete', (c) => {
      const { records } = c.var
      // The row found is part of this copy, so setting its flag changes the copy alone, and the
      // stored form stays as it was until put, even if the right is refused.
      const form = structuredClone(latestRevisionOf(records, c.req.param('id')))
      const row = findRow(form?.data, c.req.param('code'))
      if (!form || !row) throw notFound()
      records.demandChange('form', form, 'modify')
      row.completed = true
      store.put('form', form)
      return c.json(row)
    })
  },
})
