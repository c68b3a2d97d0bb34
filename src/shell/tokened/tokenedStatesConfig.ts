import type { StateDef } from '@/framework/router/stateDef'
import { getAppConfig } from '@/core/session/appConfig'
import { isLoggedIn } from '@/core/session/login/loginService'
import QrCode from './QrCode.vue'
import TokenFailure from './TokenFailure.vue'

const failure = (name: string, code: string): StateDef => ({
  name,
  parent: 'root',
  url: `/${name}`,
  resolve: { code: () => code },
  component: TokenFailure,
  data: { supportFooter: true },
})

/** The pages of the token page that belong to no feature. */
export const tokenedStatesConfig: StateDef[] = [
  {
    name: 'root',
    abstract: true,
    resolve: {
      // Whatever is read with a token comes after both.
      appInfo: async () => {
        const appInfo = await getAppConfig()
        await isLoggedIn()
        return appInfo
      },
    },
  },
  failure('token-expired', 'TOKEN_EXPIRED'),
  failure('token-unsuitable', 'TOKEN_NOT_SUITABLE'),
  // Where an address leads that names no page, as when a link was cut off.
  { ...failure('start', 'TOKEN_NOT_SUITABLE'), url: '/' },
  {
    name: 'qr-code',
    parent: 'root',
    url: '/qr-code/:qrCode',
    resolve: { qrCode: ({ params }) => params.qrCode ?? '' },
    component: QrCode,
    data: {
      supportFooter: true,
      mainPage: ({ qrCode }: { qrCode: string }) => qrCode && `qr-code/${encodeURIComponent(qrCode)}`,
    },
  },
]
