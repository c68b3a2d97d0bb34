import { agenda, general } from './general'
import { health } from './health'
import { imports } from './imports'
import type { MenuEntry } from './menuEntry'
import { openRecord } from './openRecord'
import { literature, pharmacovigilance } from './pharmacovigilance'
import { quickActions } from './quickActions'
import { safety } from './safety'
import { settings } from './settings'

/** What the features add their entries to; they name others by id or label. */
export const builtInTrees: Record<'main' | 'additional' | 'hidden', MenuEntry[]> = {
  main: [
    ...general,
    ...safety,
    health,
    {
      label: 'SUBCONTRACTOR.MANAGEMENT',
      id: 'menu-subcontractor-subcontractor',
      icon: 'fa-helmet-safety',
      module: 'SUBCONTRACTOR',
    },
    {
      label: 'MENU.LEARNING.LEARNING',
      icon: 'fa-chalkboard-user',
      module: { anyOf: ['LMS', 'REMOTE_TRAINING', 'SUBCONTRACTOR_REMOTE_TRAINING', 'VELSHARE_TRAINING'] },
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
