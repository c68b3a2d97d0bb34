/*
 * Loads the print templates that match a page's query into one shallow reactive object, together
 * with the name of the default one. Nothing is read until `reload` is first called. Editing,
 * duplicating, making default and a confirmed deletion each end in `reload`, so the list is read
 * again rather than patched here.
 */
import { shallowReactive } from 'vue'
import { latest } from '@/core/latest'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { otherwise, post } from '@/core/records/requests'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { openRecord } from '@/framework/records/recordDialog'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import {
  defaultTemplateOf,
  preparePrintTemplateForEditing,
  type PrintableElement,
  printTemplateAddress,
  type RiskAssessmentPrintTemplate as Template,
} from './printTemplate'

type TemplateQuery =
  | { templateRiskDataScope: 'FilledForm'; reconstructTemplateBasedOnFormId?: string }
  | { templateRiskDataScope: 'RiskManagement'; riskScoringMethodClass?: string }

/**
 * Keeps the print templates of a page for the `PrintTemplateChoice` in its signature chooser.
 *
 * @example
 * const templates = usePrintTemplates(() => ({ templateRiskDataScope: 'RiskManagement', riskScoringMethodClass }))
 * // <signature-fields :pre-show-modal="templates.reload">
 */
export function usePrintTemplates(
  query: () => TemplateQuery,
  elements: () => readonly PrintableElement[] = () => [],
  /** Of what is printed, where that is one record. */
  ownerId = page.user?.ownerIds?.[0],
) {
  // A failed request becomes the value `failed`, so that `reload` can tell it from a read that
  // brings no answer at all.
  const read = latest(() =>
    entityService.queryList<Template>(printTemplateAddress, query()).catch(otherwise('failed' as const)),
  )

  /** A failure leaves what was there. */
  async function reload(): Promise<void> {
    const list = await read()
    // Without an answer even `hasFailed` stays as it was.
    if (!list) return
    templates.hasFailed = list === 'failed'
    if (list === 'failed') return
    templates.list = list
    // If the new list has no default, the earlier name stays.
    templates.defaultName = defaultTemplateOf(list, page.user?.languageId)?.name ?? templates.defaultName
  }

  async function openEditor(template: Template): Promise<void> {
    // A copy made by `duplicate` has lost its `_id`, so the dialog gets the title of a new
    // template.
    await openRecord({
      title: t(template._id ? 'PRINT_TEMPLATE.EDIT' : 'PRINT_TEMPLATE.NEW'),
      screen: () => import('./RiskAssessmentPrintTemplate.vue'),
      props: { template, elements: elements(), beingEdited: true },
      escape: false,
    })
    // Even if it was given up: it may have been stored without an answer.
    await reload()
  }

  // Only the object's own properties are tracked, not the inside of a template, so `reload` has to
  // replace the whole `list`. The functions above refer to this constant, which works because they
  // run only after it is set.
  const templates = shallowReactive({
    list: [] as readonly Template[],
    defaultName: '',
    hasFailed: false,
    reload,
    duplicate: (template: Template) => openEditor(preparePrintTemplateForEditing(template, ownerId)),
    edit: (template: Template) => openEditor(copyOf(template)),
    // `finally` reloads after a failure too, and still passes the rejection on to the caller.
    makeDefault: ({ _id }: Template) => post([printTemplateAddress, _id, 'make-default']).finally(reload),
    async remove(template: Template): Promise<void> {
      const isMeant = await confirm({
        message: t('PRINT_TEMPLATE.DELETE_QUESTION', { name: template.name }),
        confirmLabel: t('ACTIONS.DELETE'),
        confirmStyle: 'danger',
        cancelLabel: t('ACTIONS.CANCEL'),
      })
      // A deletion that was declined sends nothing and doesn't reload.
      if (isMeant) await entityService.deleteEntity(printTemplateAddress, template).finally(reload)
    },
  })
  return templates
}

export type PrintTemplates = ReturnType<typeof usePrintTemplates>
