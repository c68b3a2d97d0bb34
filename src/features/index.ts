import type { Feature } from '@/framework/modules/feature'
import organisation from './organisation'

/** All areas of the client, in the order in which their menu entries and pages are added. */
export const features: Feature[] = [organisation]
