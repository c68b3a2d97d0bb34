import type { TulanRecord } from '@/core/records/types'

export const integrationTransactionClass = 'com.halvestor.tulan.model.integration.IntegrationTransaction'

/** How many records of one type an exchange has changed. */
export interface IntegrationResult {
  resultType?: string
  created?: number
  updated?: number
  deleted?: number
}

/** One exchange of data with the tenant's personnel system; the server writes them. */
export interface IntegrationTransaction extends TulanRecord {
  operationId?: string
  /** "MISSED" for an exchange that did not come. */
  status?: string
  channel?: string
  direction?: string
  /** Of a missed one: the fault was not the tenant's. */
  systemicOutage?: boolean
  consecutiveMissedDayCount?: number
  /** The account that the personnel system signs in with. */
  machineActorUsername?: string
  startedAt?: number
  finishedAt?: number
  serverName?: string
  serverState?: string
  soapDumpBaseName?: string
  exceptionSummary?: string
  request?: {
    payloadSummary?: {
      companyCountInRequest?: number
      employeeCountInRequest?: number
      otherEntityCountInRequest?: number
    }
  }
  response?: {
    warnings?: string[]
    results?: IntegrationResult[]
  }
}
