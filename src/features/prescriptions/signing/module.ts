/*
 * Declares two download pages that share one component and differ in their title and in the system
 * they resolve.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import type { StateDef } from '@/framework/router/stateDef'

/**
 * The name is also the path, so renaming a state changes its address. The system is a key of
 * VelSignDownloads.
 */
const download = (name: string, system: 'windowsPath' | 'osxPath', title: string): StateDef => ({
  name,
  parent: 'root',
  url: `/${name}`,
  component: () => import('./VelSignDownloadPage.vue'),
  resolve: { velsignSystem: () => system },
  data: { pageHeader: { title: 'MENU.HEALTHCARE.VELSIGN.VELSIGN', titleSmall: title } },
})

export default defineModule({
  states: [
    download('velsignlatestwin', 'windowsPath', 'MENU.HEALTHCARE.VELSIGN.VELSIGN_WINDOWS'),
    download('velsignlatestmac', 'osxPath', 'MENU.HEALTHCARE.VELSIGN.VELSIGN_MACOS'),
  ],
})
