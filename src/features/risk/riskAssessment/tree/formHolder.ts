import { reactive, toRaw } from 'vue'
import type { CompanyRecord } from '@/core/companies/company'
import type { EntityReference } from '@/core/records/types'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { arrange, getChildByCode, headerDepthOf, type TreeElement } from './elements'
import { childrenOf, type FilledForm, type FormElement, type FormTemplate } from './form'
import { clearAnswers, collectElementData, setData } from './storedAnswers'

export interface FormContext {
  editable: boolean
  /** How many levels of headers may be added. */
  maxNamedElementDepth?: number
  labelled: boolean
  /** Removed elements are shown too. */
  showDisabled: boolean
  taskRef?: EntityReference
  companyRefs?: EntityReference[]
  /** Supervises the actions that are made from rows. */
  supervisingUserRef?: EntityReference
  /** The scoring method. */
  method?: string
}

/** A form while it is open: its template, its tree of elements and its settings. */
export interface FormHolder {
  readonly template: FormTemplate
  origFilledForm?: FilledForm
  templateArranged: TreeElement
  /** What the form shows and stores; none when the template has nothing to select. */
  selectedElement?: TreeElement
  /** The company's activity code chose the selected element. */
  autoSelected: boolean
  /** The form's own model of a new row. */
  baseElementOverride?: FormElement
  /** The fields that were chosen for its rows. */
  baseElementOverrideChildren: FormElement[]
  /** The row fields that Kestra's have replaced. */
  beforeKestra?: Pick<FormHolder, 'baseElementOverride' | 'baseElementOverrideChildren'>
  /** Something could not be stored, or doesn't save by itself, as a header's name or the method; the page clears it. */
  hasUnsavedChanges?: boolean
  context: FormContext
}

export interface FormSetting {
  /** The loaded record; none for a new form. */
  filledForm?: FilledForm
  company?: Partial<CompanyRecord> | null
  task?: { _id?: string; name?: string; companyId?: string; companyName?: string } | null
  supervisingUserRef?: EntityReference
  editable?: boolean
}

function placeOf({ task, company, filledForm }: FormSetting): Partial<FormContext> {
  const { _id, name } = (task ? { _id: task.companyId, name: task.companyName } : company) ?? {}
  return {
    taskRef: task?._id ? { _id: task._id, name: task.name, type: 'TASK' } : undefined,
    companyRefs: _id ? [{ _id, name, type: 'COMPANY' }] : filledForm?.companyRefs,
  }
}

function fits(pattern: string, naceCode: string): boolean {
  try {
    return new RegExp(pattern).test(naceCode)
  } catch {
    return false
  }
}

/** What the form begins with: the element for the company's trade, where the template has one. */
export function proposedElement(
  { firstLevelSelectionMandatory }: FormTemplate,
  root: TreeElement,
  company?: Partial<CompanyRecord> | null,
): Pick<FormHolder, 'selectedElement' | 'autoSelected'> {
  const naceCode = company?.naceCodeId ?? company?.naceCode?._id
  const byNace = root.children.find(({ supportedNaceCodes = [] }) =>
    supportedNaceCodes.some((pattern) => naceCode && fits(pattern, naceCode)),
  )
  const first = firstLevelSelectionMandatory ? root.children[0] : root
  return { selectedElement: byNace ?? first, autoSelected: !!byNace }
}

/** The row fields that were chosen for a stored form; Kestra brings its own. */
export const chosenFieldsOf = ({ baseElementOverride, properties }: FilledForm): FormElement[] =>
  properties?.method === 'KESTRA' ? [] : [...childrenOf(baseElementOverride)]

/**
 * Builds the tree of a template and puts a loaded form's answers into it. The result is reactive, and neither
 * argument is changed.
 *
 * @example const form = shallowRef(decorate(template, { filledForm, company, supervisingUserRef: user.createRef() }))
 */
export function decorate(template: FormTemplate, setting: FormSetting = {}): FormHolder {
  const { filledForm, company, supervisingUserRef, editable = true } = setting
  const { data, baseElementOverride, subTemplateId = '' } = filledForm ?? {}
  const method = filledForm?.properties?.method
  const root = arrange(template, { withDefaults: !filledForm, method })
  if (data) {
    clearAnswers(root)
    setData(root, data, { rowModel: baseElementOverride ?? template.baseElement, method })
  }

  const proposed = proposedElement(template, root, filledForm ? undefined : company)
  const answered = Object.keys(data ?? {})
  // A form without any answer has no key to tell its element by.
  const stored = filledForm && getChildByCode(root, answered[0] ?? subTemplateId)
  const isOfOneElement = stored?.code === subTemplateId && answered.length < 2
  const isStored = template.firstLevelSelectionMandatory || isOfOneElement
  const selectedElement = (isStored && stored) || proposed.selectedElement

  return reactive({
    template,
    origFilledForm: filledForm,
    templateArranged: root,
    selectedElement,
    autoSelected: proposed.autoSelected,
    baseElementOverride,
    baseElementOverrideChildren: chosenFieldsOf(filledForm ?? {}),
    context: {
      editable,
      maxNamedElementDepth: Math.min(Math.max(selectedElement ? headerDepthOf(selectedElement) : 0, 1), 2),
      labelled: true,
      showDisabled: false,
      supervisingUserRef,
      method,
      ...placeOf(setting),
    },
  })
}

export const rowModelOf = (form: FormHolder): FormElement | undefined =>
  form.baseElementOverride ?? form.template.baseElement

/**
 * What the tree gives to the body of every save, also of a loaded form: its row model may have changed.
 *
 * @example const body = { ...record, ...storedFields(form), name }
 */
export function storedFields(
  form: FormHolder,
): Pick<FilledForm, 'data' | 'subTemplateId' | 'subTemplateName' | 'baseElementOverride' | 'properties'> {
  // Reading thousands of items through their proxies would be several times slower.
  const { selectedElement, origFilledForm: loaded, baseElementOverride, context } = toRaw(form)
  return {
    data: selectedElement ? collectElementData(toRaw(selectedElement)) : {},
    subTemplateId: loaded ? loaded.subTemplateId : selectedElement?.code,
    subTemplateName: loaded ? loaded.subTemplateName : selectedElement?.name,
    baseElementOverride: copyOf(baseElementOverride),
    properties: { ...loaded?.properties, method: context.method },
  }
}

/** The fields that a print template can choose its columns from. */
export const getElementListForPrintTemplate = (form: FormHolder): FormElement[] =>
  [
    form.baseElementOverrideChildren,
    childrenOf(form.baseElementOverride),
    childrenOf(form.template.baseElement),
  ].find((fields) => fields.length) ?? []
