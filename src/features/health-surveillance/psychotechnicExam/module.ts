/*
 * Declares the psychotechnic examination feature for defineModule: menu items, list pages, the
 * routes for a new and a stored examination, and two renderers. Both routes load the same page and
 * differ in what they resolve, either a prefilled object or the record fetched by the id in the
 * URL. They share one helper for the breadcrumbs, which runs on entry because it needs the settled
 * employee. The result renderer first maps the spellings found in records to one of two words and
 * then builds text or markup from that word.
 */
import { companyPage } from '@/catalog/menu/targets'
import { knownUser } from '@/core/page'
import { createReference } from '@/core/records/references'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService, type Crumb } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { emptyCell, status } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import type { SettledValues } from '@/framework/router/stateDef'
import { codeText } from '@/ui/translate'
import { employeeRecordLink, openByIdAlone } from '../employeeRecord'

/**
 * Makes both keys known to the type checker, so that the renderers at the end of the module can
 * use them.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    PSYCHOTECHNIC_EXAMINATION: true
    PSYCHOTECHNIC_RESULT: true
  }
}

const page = () => import('./PsychotechnicExamPage.vue')
const name = 'PSYCHOTECHNIC_EXAM.NAME'
const multipleName = 'PSYCHOTECHNIC_EXAM.MULTIPLE_NAME'

/**
 * The crumb for a list is optional: the route for a stored examination passes one that leads to
 * the company list, the route for a new one passes none.
 */
const trail = ({ employee }: SettledValues, list?: Crumb) =>
  breadcrumbService.addEmployee(employee, list).addCustomItem(name)

/** In all spellings that records have. */
const results = new Map<unknown, 'PASSED' | 'FAILED'>([
  ...[true, 1, '1', 'true'].map((value) => [value, 'PASSED'] as const),
  ...[false, 0, '', 'false'].map((value) => [value, 'FAILED'] as const),
])

/**
 * Only the type 'display' gets markup; other types get the bare text. For example, 1 becomes
 * PASSED and is displayed as a success status with the text of PSYCHOTECHNIC_EXAM.RESULTS.PASSED.
 */
const examResult: RendererKind = (value, type) => {
  // A Map does not convert its keys, so 1, '1' and true each need their own entry. A value in no
  // entry, such as null, leads to the empty cell and not to a failed result.
  const result = results.get(value)
  if (!result) return emptyCell(type)
  const text = codeText(`PSYCHOTECHNIC_EXAM.RESULTS.${result}`)
  return type === 'display' ? status(result === 'PASSED' ? 'success' : 'error', text) : text
}

/**
 * The menu items spread this first, so what they set afterwards wins. The first item replaces
 * label and id that way, and its new id is the parent of the second, which keeps both values from
 * here.
 */
const entry = {
  label: multipleName,
  id: 'psychotechnic_exam-multiple_name',
  icon: 'fa-stethoscope',
  class: 'title',
  module: 'PSYCHOLOGICAL_EXAMINATION',
} as const

export default defineModule({
  definition: {
    moduleName: 'psychotechnic-exam',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.psychology.PsychologicalExamination',
      sref: 'psychotechnic-examinations',
      listState: 'psychotechnic-examinations',
      editState: 'employee.psychotechnic-examination',
    },
    ui: {
      icon: 'fa-stethoscope',
      typeInfo: { href: 'psychotechnic-examination', clazz: 'text-info' },
      states: { edit: false, new: false },
      list: { dateIntervalEnabled: true },
      menu: {
        customItems: [
          {
            ...entry,
            label: 'PSYCHOLOGICAL_EXAM.NAME',
            id: 'psychological_exam-name',
            sref: 'psychotechnic-examinations',
            after: 'meeting-management',
          },
          {
            ...entry,
            sref: 'psychotechnic-examinations',
            parent: 'psychological_exam-name',
            after: 'psychotechnic_exam_spec-multiple_name',
          },
          {
            ...entry,
            ...companyPage('company.list.psychotechnic-examinations'),
            parent: 'export-company-name/menu-healthcare-healthcare',
            after: 'menu-healthcare-appointment-appointments_company',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./PsychotechnicExamList.vue'),
    states: { companyList: { url: '/psychotechnic-exams' } },
  },
  states: [
    {
      name: 'employee.new-psychotechnic-examination',
      url: '/new-psychotechnic-exam',
      component: page,
      resolve: {
        // A new examination starts as passed, with the current user as the examiner. The three
        // values are awaited one after the other, and the object has no _id yet.
        examination: async ({ employee, company }) => ({
          employeeRef: createReference(await employee, 'EMPLOYEE'),
          companyRef: createReference(await company, 'COMPANY'),
          passedExam: true,
          examinedByRef: (await knownUser()).createRef(),
        }),
        // This route alone resolves these two flags; the one for a stored examination resolves
        // justSaved instead.
        isNew: () => true,
        beingEdited: () => true,
      },
      data: {
        pageHeader: { title: 'PSYCHOTECHNIC_EXAM.NEW', isOnPage: true },
        createPermission: 'PSYCHOTECHNIC_EXAMINATION_CREATE',
      },
      onEnter: (values) => void trail(values),
    },
    {
      name: 'employee.psychotechnic-examination',
      url: '/psychotechnic-examination/:examinationId?justSaved',
      component: page,
      resolve: {
        // The record address is psychological-exam although the route says
        // psychotechnic-examination. The call of openByIdAlone below needs the same address and
        // the same parameter name.
        examination: ({ params }) => entityService.queryById('psychological-exam', params.examinationId),
        // The parameter arrives as text, so any value but 'true' counts as false, as does a
        // missing one.
        justSaved: ({ params }) => params.justSaved === 'true',
      },
      data: { pageHeader: { title: name, isOnPage: true } },
      onEnter: (values) =>
        void trail(values, { label: multipleName, state: 'company.list.psychotechnic-examinations' }),
    },
    openByIdAlone('psychotechnic-examination', 'psychological-exam', {
      state: 'employee.psychotechnic-examination',
      idParam: 'examinationId',
    }),
  ],
  renderers: {
    PSYCHOTECHNIC_EXAMINATION: employeeRecordLink('psychotechnic-examination'),
    PSYCHOTECHNIC_RESULT: examResult,
  },
})
