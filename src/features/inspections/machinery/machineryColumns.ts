/*
 * Defines the columns of machine tables and the buttons above them. The cell renderers add markup
 * only for the 'display' type, so that other uses of a cell get its value without it. The columns
 * adapt to whether the table is for choosing and whether it lies within one company. The buttons
 * ask the list for its count and query when they need them.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import { tenantWord } from '@/core/tenants/tenantWords'
import type { ListQuery } from '@/framework/downloads/queries'
import {
  type Column,
  column,
  createButton,
  type EntityReference,
  go,
  type HeaderButton,
  myalert,
  openNewRecord,
  t,
} from '@/framework/listScreen'
import { entryOf } from '@/framework/renderers/lookups'
import { status, statusDot } from '@/framework/renderers/markup'
import { type Cell, rendererService, type RenderType } from '@/framework/renderers/rendererService'
import { html } from '@/ui/html'
import type { Machinery } from './machinery'

/** An overdue check stands out. A machine without a next check has no days left to count. */
const daysLeft = (days: number | undefined, type: RenderType) =>
  type === 'display' && days && days < 0 ? status('error', String(days)) : (days ?? '')

/** A phone's card has no column for the days left. */
function nextCheck(date: number | undefined, type: RenderType, machine: Machinery): Cell {
  // The type is passed on, so the day is rendered for the same use as the whole cell.
  const day = rendererService.Renderer('SORTDAY')(date, type, machine)
  // A missing count is taken as 0 and so isn't marked. With -3 days left, a phone shows the dot
  // before the day; with 0, the check is due but not yet overdue.
  const isMarked = type === 'display' && deviceDetectorService.isPhone && (machine.durationInDays ?? 0) < 0
  return isMarked ? html`${statusDot('error', t('LIST.DATE.PAST_DUE_DATE'))}${day}` : day
}

/**
 * A function, so that the text and the tenant's word are looked up at each call and not once when
 * the module loads.
 */
export const relatedCompanyTitle = (): string => `${t('LIST.GENERAL.RELATED')} ${tenantWord('COMPANY')}`

/** A table for choosing begins with the name. */
export const machineryColumns = ({
  isForChoosing = false,
  withinCompany = false,
} = {}): Column<Machinery>[] => [
  ...(isForChoosing ? [] : [column<Machinery>('FORMS.REFERENCE', 'uniqueName', 'STRING', { fixed: true })]),
  column('LIST.GENERAL.NAME', '_id', 'MACHINERY', { fixed: true, card: 'title' }),
  column('MACHINERY.NEXT_CHECK', 'toBeCheckedAt', nextCheck, { card: 'end' }),
  column('MACHINERY.REMAINING_TIME', 'durationInDays', daysLeft, { numeric: true }),
  column('EQUIPMENT_MAINTENANCE.STATE', 'state', 'MACHINERY_STATE', { card: 'start' }),
  column('MACHINERY.NO', 'internalUniqueName', 'STRING'),
  column('MACHINERY.BRAND', 'make', 'STRING'),
  column('MACHINERY.MODEL', 'model', 'STRING'),
  column('MACHINERY.TYPE', 'machineryTypeRef', entryOf('machineryTypes')),
  column('MACHINERY.OPERABLE', 'operable', 'YESNOUNDEFINED'),
  column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  column(relatedCompanyTitle(), 'companyRef', 'COMPANY', { card: 'text', when: () => !withinCompany }),
  column('DEPARTMENT.NAME', 'departmentRef', 'DEPARTMENT'),
  column('MACHINERY.CAPACITY', 'capacity', 'STRING'),
  column('CREATION_DATE', 'creationDate', 'SORTDATE'),
  column('MACHINERY.IMPORT.CHECKDATE', 'checkedAt', 'SORTDAY'),
  column('LIST.GENERAL.DESCRIPTION', 'description', 'STRING'),
]

/**
 * Both fields are handed to the form for a new machine when the create button is clicked.
 */
export interface NewMachineryContext {
  /** Of the new machine; that of the page unless given. */
  companyRef?: EntityReference
  /** Fields of the new machine. */
  entityReferences?: object
}

/**
 * Functions rather than values, so that a button made earlier still sees the list as it is when
 * clicked.
 */
interface ListedMachines {
  count(): number
  /** Selects the same machines on the server. */
  query(): ListQuery
}

/** So many labels can be made at one time. */
const mostLabels = 5000

async function downloadLabels({ count, query }: ListedMachines, foundIds?: string[]): Promise<void> {
  // Found ids take precedence over the count of the list: 5000 labels pass, 5001 are refused
  // before anything is loaded. An empty array counts as 0 and doesn't fall back to `count()`.
  if ((foundIds?.length ?? count()) > mostLabels)
    return void myalert('pop-error', t('SERVICE_MESSAGES.SERVER.TOO_MANY_RECORD_FOUND'))
  // Loaded on demand, so a page that shows the button doesn't need the download code until labels
  // are asked for.
  const { downloadService } = await import('@/framework/downloads/downloadService')
  await downloadService.downloadQrCodeList('machinery', { listQuery: query(), foundIds })
}

export function machineryButtons(listed: ListedMachines, context: NewMachineryContext = {}): HeaderButton[] {
  // Shared by the upload and the create button, since both add machines; `allOf` asks for both
  // rights together.
  const permission: HeaderButton['permission'] = { allOf: ['UI_GENERAL_CREATE', 'MACHINERY_CREATE'] }
  return [
    {
      label: 'ACTIONS.QR_LIST',
      icon: 'fa-qrcode',
      exports: true,
      // Asked as a function, so the button can follow a list that fills or empties after the
      // buttons were made.
      when: () => listed.count() > 0,
      click: (foundIds) => downloadLabels(listed, foundIds),
    },
    {
      label: 'MACHINERY.TITLE_UPLOAD_WORK_EQ',
      icon: 'fa-file-import',
      permission,
      click: () => go('redirect.import', { redirectEntityPath: 'machinery' }),
    },
    createButton({
      label: 'ACTIONS.NEW.WORK_EQ',
      permission,
      // Without a context both values are undefined, and the page that opens supplies the company.
      click: () =>
        openNewRecord('company.newMachinery', {
          companyId: context.companyRef?._id,
          entityReferences: context.entityReferences,
        }),
    }),
  ]
}
