import { modules as features } from '@/features/index'
import type { ModulesByPath } from '@/framework/declaration/defineModule'

export const modules: ModulesByPath = features

// The soak test saves through the client's own request layer.
Object.assign(window, { soakClient: () => import('./soakClient') })
