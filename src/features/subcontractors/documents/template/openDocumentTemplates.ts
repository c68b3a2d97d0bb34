/*
 * Opens the saved document templates for a job and puts the required documents of the chosen one
 * in place of the job's own. The table sorts a template's entries into one column per scope.
 * Coordinators may edit and delete each template, others those they created. Applying one changes
 * the job object of the page, after a question unless the job is new.
 */
import { confirm, page, t } from '@/framework/recordScreen'
import { lines } from '@/framework/renderers/markup'
import { openSavedTemplates } from '@/framework/savedTemplates/savedTemplates'
import { column } from '@/framework/table/columns'
import type { JobPage } from '../../job/jobPage'
import { useCategoryName, withSubCategory } from '../categoryName'
import { withoutTwins } from '../documentIdentity'
import type { RequiredDocumentCategory } from '../requiredDocuments'
import type { SubCategories } from '../subCategories'
import {
  type CustomSubcontractorJobDocumentsTemplate,
  newEntry,
  type TemplateEntry,
} from './documentTemplate'
import TemplateFields from './TemplateFields.vue'

/**
 * The scope picks the entries of a column. What remains beside scope and title, here the module,
 * is handed on as a column option, so the job column has no such condition.
 */
const columnsByScope = [
  { scope: 'PER_JOB', title: 'SUBCONTRACTOR.DOCUMENT_JOB_RELATED' },
  {
    scope: 'PER_EMPLOYEE',
    title: 'SUBCONTRACTOR.DOCUMENT_EMPLOYEE_RELATED',
    module: 'SUBCONTRACTOR_EMPLOYEE',
  },
  {
    scope: 'PER_MACHINERY',
    title: 'SUBCONTRACTOR.DOCUMENT_MACHINERY_RELATED',
    module: 'SUBCONTRACTOR_MACHINERY',
  },
] as const

/** What was handed in for the documents that the job requires now goes with them. */
const agreesToReplace = () =>
  confirm({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: t('SUBCONTRACTOR_JOB.DOCUMENTS_WILL_BE_DELETED_IF_TEMPLATE_CHANGES'),
    confirmLabel: t('ACTIONS.APPROVE'),
    cancelLabel: t('ACTIONS.CANCEL'),
    confirmStyle: 'danger',
    cancelStyle: 'success',
  })

/** Lets the user take the required documents of the job from a template. They are stored with the job's form. */
export async function openDocumentTemplates(jobPage: JobPage, subCategories: SubCategories): Promise<void> {
  const user = page.user!
  const { isNew } = jobPage.screen
  const categoryName = useCategoryName()
  // A template that names no author matches no user's id, which leaves it to coordinators.
  const mayChange = ({ createdByRef }: CustomSubcontractorJobDocumentsTemplate) =>
    user.hasRole('COORDINATOR') || createdByRef?._id === user._id

  await openSavedTemplates<CustomSubcontractorJobDocumentsTemplate>({
    templateClass: 'com.halvestor.tulan.model.template.subcontractor.CustomSubcontractorJobDocumentsTemplate',
    choiceField: 'documentTemplateChoice',
    // Made anew at each call, so that two new templates don't share one entry object and with it
    // their edits.
    newTemplate: () => ({ requiredDocumentCategories: [newEntry()] }),
    columns: columnsByScope.map(({ scope, title, ...condition }) =>
      column(
        title,
        'requiredDocumentCategories',
        (entries?: TemplateEntry[]) =>
          lines(
            (entries ?? []).filter(({ requiredDocumentScope }) => requiredDocumentScope === scope),
            ({ category, subCategory }) => withSubCategory(categoryName(category), subCategory),
          ),
        { ...condition, wraps: true },
      ),
    ),
    fields: TemplateFields,
    fieldProps: { jobPage, subCategories },
    mayEdit: mayChange,
    mayDelete: mayChange,
    appliesNew: isNew,
    // The question comes before the assignment, so a refusal returns false with the job untouched.
    // A template without a list counts as an empty one: applying it leaves the job with no
    // required documents.
    async apply({ requiredDocumentCategories = [] }) {
      if (!isNew && !(await agreesToReplace())) return false
      const required = requiredDocumentCategories as RequiredDocumentCategory[]
      jobPage.job.requiredDocumentCategories = withoutTwins(required)
      return true
    },
  })
}
