import { dateFormat } from '@/framework/formats'
import type { Incident } from './incident'

/** What lists to choose from call an incident. */
export const incidentChoiceName = ({ uniqueName, date, name = '' }: Incident): string =>
  `(${uniqueName}-${dateFormat(date)}) ${name}`
