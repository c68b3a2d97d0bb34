/*
 * Handles checklist templates: saving, revising, rolling back and importing them from a sheet. A
 * template holds only references to its questions, which are records of their own, so a revision
 * has to copy questions and a rollback has to remove and revive them. Both do their work inside
 * `store.together`, as does the import. The filter at the end hides templates that do not fit a
 * given class.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { answerTrial } from '../general/imports.ts'

interface Template extends StoredRecord {
  sections?: { sectionName?: string; itemRefs?: Reference[] }[]
  restrictToClasses?: string[]
}

/**
 * A row is one question. The template's name may stand on each row, but only that of the first
 * named question is read.
 */
interface ImportedRow {
  specName?: string
  sectionName?: string
  name?: string
  hint?: string
  fieldDataType?: object
}

const path = 'checklist-spec'
const itemPath = 'checklist-spec-item'

const refsOf = ({ sections = [] }: Template) => sections.flatMap(({ itemRefs = [] }) => itemRefs)
/**
 * References whose question is not found are dropped, so the result can be shorter than the list
 * of references.
 */
const questionsOf = (records: Records, template: Template) =>
  refsOf(template).flatMap(({ _id }) => records.find(itemPath, _id) ?? [])

/**
 * The count is worked out from the references and replaces whatever number was sent.
 */
async function sentTemplate(c: Context<Env>): Promise<Template> {
  const template = await c.req.json<Template>()
  if (!template?.name) throw new Refusal(400, 'MALFORMED_REQUEST')
  return { ...template, questionCount: refsOf(template).length }
}

/** A revision gets questions of its own, so that changing them leaves earlier inspections as they were. */
function revise(store: Store, records: Records, template: Template): StoredRecord {
  const copyIds = new Map<string, string>()
  // The copy is made from the question as read, before the original is archived, so it does not
  // inherit the new flag. The map then leads from old to new ids; a reference without a copy keeps
  // its id.
  for (const question of questionsOf(records, template)) {
    copyIds.set(question._id, store.put(itemPath, { ...question, _id: newRecordId() })._id)
    store.put(itemPath, { ...question, archived: true })
  }
  const sections = template.sections?.map((section) => ({
    ...section,
    itemRefs: section.itemRefs?.map((one) => ({ ...one, _id: copyIds.get(one._id) ?? one._id })),
  }))
  return records.revise(path, { ...template, sections })
}

function rollBack(store: Store, records: Records, id: string): StoredRecord {
  const known = records.get<Template>(path, id)
  // Revisions are tied together by the id of the first one, which has no `originalEntityId` and so
  // stands in with its own id. A missing revision number counts as 1.
  const later = records
    .query<Template>(path, { withOriginalId: known.originalEntityId ?? id, includeArchiveds: true })
    .filter(({ revisionNumber }) => Number(revisionNumber) > Number(known.revisionNumber ?? 1))
  const isInUse = ({ specRef }: StoredRecord) => later.some(({ _id }) => _id === (specRef as Reference)?._id)
  // Checked before anything is removed, so a refusal leaves questions and revisions as they were.
  if (store.all('inspection').some(isInUse)) throw new Refusal(409, 'REVISION_IN_USE')
  const own = questionsOf(records, known)
  for (const { _id } of later.flatMap(refsOf)) store.remove(itemPath, _id)
  // Brings back the questions that `revise` archived when the next revision was made.
  for (const question of own) store.put(itemPath, { ...question, archived: false })
  return records.rollBack(path, id)
}

/** All rows of a sheet make one template. */
function importTemplate(records: Records, rows: ImportedRow[]): StoredRecord {
  const asked = Array.isArray(rows) ? rows.filter(({ name }) => name) : []
  if (!asked[0]?.specName) throw new Refusal(400, 'MALFORMED_REQUEST')
  // The map keeps the order in which titles first appear and gathers scattered rows: rows of A, B
  // and A give section A with two questions, then B with one. Rows without a title share one
  // section.
  const sections = new Map<string, Reference[]>()
  for (const { sectionName = '', name, hint, fieldDataType } of asked) {
    const question = records.create(itemPath, { name: String(name), hint, fieldDataType, itemWeight: 1 })
    const title = String(sectionName)
    sections.set(title, [...(sections.get(title) ?? []), refTo(itemPath, question)])
  }
  return records.create(path, {
    name: asked[0].specName,
    revisionNumber: 1,
    questionCount: asked.length,
    sections: [...sections].map(([sectionName, itemRefs]) => ({ sectionName, itemRefs })),
  })
}

export default defineArea({
  filters: {
    [path]: {
      // Compares only the end of the stored class name, so `.Vehicle` fits a wanted `Vehicle`.
      excludeNotApplicableToClass(wanted, { restrictToClasses = [] }: Template) {
        return !restrictToClasses.length || restrictToClasses.some((one) => one.endsWith(String(wanted)))
      },
    },
  },
  routes(app, { store }) {
    app.post(`/tulan/${path}`, async (c) => c.json(c.var.records.create(path, await sentTemplate(c))))
    app.put(`/tulan/${path}`, async (c) => c.json(c.var.records.update(path, await sentTemplate(c))))
    app.put(`/tulan/${path}/revision`, async (c) => {
      // Reading the body has to be awaited, so it comes before the synchronous work in
      // `store.together`.
      const template = await sentTemplate(c)
      return c.json(store.together(() => revise(store, c.var.records, template)))
    })
    app.put(`/tulan/${path}/revision/rollback`, async (c) => {
      const { _id } = await c.req.json<Template>()
      return c.json(store.together(() => rollBack(store, c.var.records, String(_id))))
    })

    app.post(`/tulan/${path}/import/upload`, async (c) => {
      c.var.records.demand(typeOf(path).rights.create)
      const form = await c.req.formData()
      // The form values are JSON texts, so even the name arrives in quotes and must be parsed.
      const shared = {
        _class: typeOf(itemPath).className,
        specName: JSON.parse(String(form.get('specName'))) as string,
        fieldDataType: JSON.parse(String(form.get('defaultFieldDataType'))) as object,
      }
      const { newEntities, errors } = await answerTrial(c, itemPath)
      // `shared` comes last and overrides columns of the same name in the sheet.
      return c.json({ newEntities: newEntities.map((row) => ({ ...row, ...shared })), errors })
    })
    app.post(`/tulan/${path}/import/bulk`, async (c) => {
      const { newEntities } = await c.req.json<{ newEntities: ImportedRow[] }>()
      return c.json(store.together(() => importTemplate(c.var.records, newEntities)))
    })
  },
})
