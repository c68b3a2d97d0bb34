/*
 * Builds the breadcrumbs of the machine pages: `addMachinery` starts from the root item of
 * `addMachineries`, with its default label, and appends the machine's name.
 */
import type { TulanRecord } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'

/** The machines of all firms. */
export const addMachineries = (label = 'SUBCONTRACTOR_MACHINERY.ALL') =>
  breadcrumbService.addRootItem(label, 'subcontractor-machineries')

export const addMachinery = (machinery: TulanRecord) =>
  addMachineries().addEntityName(machinery, 'subcontractor.machinery', { machineryId: machinery._id })
