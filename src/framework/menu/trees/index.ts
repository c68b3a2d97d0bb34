import type { Trees } from '../placement'
import { agenda, general } from './general'
import { health } from './health'
import { imports } from './imports'
import { openRecord } from './openRecord'
import { literature, pharmacovigilance } from './pharmacovigilance'
import { quickActions } from './quickActions'
import { safety } from './safety'
import { settings } from './settings'

/** What the features add their entries to; they name others by id or label. */
export const builtInTrees: Trees = {
  main: [
    ...general,
    ...safety,
    health,
    {
      label: 'SUBCONTRACTOR.MANAGEMENT',
      id: 'menu-subcontractor-subcontractor',
      icon: 'fa-helmet-safety',
      module: 'subcontractor',
    },
    {
      label: 'MENU.LEARNING.LEARNING',
      icon: 'fa-chalkboard-user',
      module: 'LMS || REMOTE_TRAINING || SUBCONTRACTOR_REMOTE_TRAINING || VELSHARE_TRAINING',
      subItems: [],
    },
    agenda,
    pharmacovigilance,
    literature,
    imports,
    settings,
  ],
  additional: openRecord,
  hidden: quickActions,
}
