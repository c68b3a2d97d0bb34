import type { Feature } from '@/framework/modules/feature'
import employees from './employees'
import organisation from './organisation'
import summaries from './summaries'

/** All areas of the client, in the order in which their menu entries and pages are added. */
export const features: Feature[] = [organisation, employees, summaries]
