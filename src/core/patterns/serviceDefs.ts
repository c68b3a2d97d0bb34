import type { ServiceDef } from '@/core/http/types'

export const serviceDefs: readonly ServiceDef[] = []

/** The row that a request key such as "POST:/tulan/incident/query" matches, or null. */
export const getServiceDef = (key: string): ServiceDef | null =>
  serviceDefs.find((row) => row.pattern.test(key)) ?? null
