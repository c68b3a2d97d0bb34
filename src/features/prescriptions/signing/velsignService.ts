import { get, send } from '@/core/records/requests'
import { clock } from '@/ui/clock'

/** Whether the user's signing application, which runs beside the browser, can sign. */
export interface VelSignClientState {
  ready?: boolean
  lastStateCheck: number
}

export interface VelSignDownloads {
  windowsPath?: string
  osxPath?: string
}

const validFor = 180_000

const ofServer = <Answer>(...segments: string[]): Promise<Answer> =>
  send({ method: 'GET', root: 'tulan-status', segments })

/** The signing application as the server sees it; the page itself never talks to it. */
export const velsignService = {
  async checkVelSign(): Promise<VelSignClientState> {
    const path = 'user/velsign/check-signature-client'
    const state = await get<{ ready?: boolean } | null>(path, { cacheable: false })
    return { ...state, lastStateCheck: clock.now() }
  },

  /** A ready application is trusted for three minutes. */
  shouldCheckForState: (state?: VelSignClientState): boolean =>
    !state?.ready || !state.lastStateCheck || clock.now() - state.lastStateCheck >= validFor,

  async checkStateIfNeeded(state?: VelSignClientState): Promise<VelSignClientState> {
    return state && !velsignService.shouldCheckForState(state) ? state : velsignService.checkVelSign()
  },

  getLatestVelSignVersion: () => ofServer<unknown>('velsign', 'version', 'latest'),
  getVelsignDownloadUrls: () => ofServer<VelSignDownloads>('velsign-download-url'),
}
