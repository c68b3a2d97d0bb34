import { companyStats } from './company'
import { dashboardStats } from './dashboard'
import type { StatDef } from './statDef'

/** The tiles of record types that more than one feature shows. */
export const baseStats: StatDef[] = [...dashboardStats, ...companyStats]
