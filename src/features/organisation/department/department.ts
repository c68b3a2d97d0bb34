/*
 * Describes a department as a hierarchical record with an optional description.
 */
import type { HierarchicalRecord } from '../hierarchy/hierarchyTree'

export interface Department extends HierarchicalRecord {
  description?: string
}

export const departmentClass = 'com.halvestor.tulan.model.company.Department'
