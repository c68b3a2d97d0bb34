import { computed, inject, reactive, ref, shallowRef, type InjectionKey } from 'vue'
import { serverKey } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { clearCache } from '@/core/http/myrest'
import { page, type AppInfo } from '@/core/page'
import { getAppConfig } from '@/core/session/appConfig'
import { rememberedUser, type OauthProvider } from '@/core/session/login/loginService'
import { forgetServer } from '@/core/session/login/forgetServer'
import { storedSession } from '@/core/session/storedSession'
import { stored } from '@/core/storage'
import { forgetOfflineAnswers } from '@/offline/start'
import { events } from '@/ui/events'
import { dismissToast, myalert, toasts } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { useNewAccount } from './newAccount/newAccount'
import { useNewPassword } from './passwordReset/newPassword'
import type { PageParameters } from './pageParameters'
import { useLinkRequest, useSmsReset } from './passwordReset/passwordHelp'
import { useSignIn } from './signIn/signIn'

export type Mode =
  | 'signIn'
  | 'newAccount'
  /** A registration that began at an OAuth provider and still needs its organisation. */
  | 'organisation'
  | 'accountReady'
  | 'newPassword'
  | 'expiredLink'

const providerNames: Record<OauthProvider, string> = {
  GOOGLE: 'Google',
  MICROSOFT: 'Microsoft',
  LINKEDIN: 'LinkedIn',
}
const isProvider = (name = ''): name is OauthProvider => Object.hasOwn(providerNames, name)
export const providerText = (name?: string): string => (isProvider(name) ? providerNames[name] : 'OAuth')

const storedInfo = stored<AppInfo>('appInfo')

function firstMode({ newAccount, createManagingEntity, passwordToken }: PageParameters): Mode {
  if (passwordToken !== undefined) return 'newPassword'
  if (createManagingEntity?.userInfo) return 'organisation'
  return newAccount || createManagingEntity ? 'newAccount' : 'signIn'
}

/** State and rules of the login page; each form works on its part of it. */
export function createLogin(parameters: PageParameters) {
  const { createManagingEntity, oauthRegisterUnsuccessful, oauthRegisterUnsuccessfulReason } = parameters
  /** Until the server answers, what it said last time. */
  const appInfo = shallowRef<AppInfo | undefined>(storedInfo.load())
  const mode = ref(firstMode(parameters))
  const serviceUnavailable = ref(false)
  /** Limits the sign-in to the provider with which the account was made. */
  const providerName = ref<OauthProvider>()
  const accountName = ref(rememberedUser().accountName ?? '')

  const showOauthRegisterFailedAlert = ref(
    !!oauthRegisterUnsuccessful || (!!createManagingEntity && !createManagingEntity.userInfo),
  )

  const signIn = useSignIn(accountName, parameters.oauthLoginUnsuccessful)
  const newAccount = useNewAccount(accountName)
  const smsReset = useSmsReset(accountName)
  const linkRequest = useLinkRequest()
  const newPassword = useNewPassword(parameters.passwordToken ?? '')

  const authenticationType = computed(() => appInfo.value?.authenticationType)
  /** Where accounts are kept by the server or a directory, nobody could sign in through a provider. */
  const enabledProviders = computed(() =>
    authenticationType.value === 'DB' || authenticationType.value === 'LDAP'
      ? []
      : (appInfo.value?.oauthProviders ?? []).filter(isProvider),
  )
  const isEnabled = (provider: OauthProvider) => enabledProviders.value.includes(provider)
  const withPassword = computed(() => authenticationType.value !== 'OAUTH')
  const newAccountBeingCreated = computed(() => mode.value === 'newAccount' || mode.value === 'organisation')

  function show(next: Mode): void {
    // A reload must not bring back what the page was opened for.
    if (location.search || location.hash) history.replaceState(null, '', location.pathname)
    mode.value = next
    signIn.oauthFailure = undefined
    showOauthRegisterFailedAlert.value = false
    smsReset.close()
    linkRequest.close()
    myalert()
  }

  async function readServerInfo(): Promise<void> {
    try {
      appInfo.value = await getAppConfig()
      storedInfo.save(appInfo.value)
      serviceUnavailable.value = false
    } catch {
      serviceUnavailable.value = true
    }
  }

  /** The browser brings the page back as it was left: busy, and with the password. */
  function comeBack(): void {
    signIn.stopWaiting()
    signIn.accountPassword = ''
    newAccount.accountBeingCreated = false
  }

  const login = reactive({
    appInfo,
    mode,
    serviceUnavailable: computed(() => serviceUnavailable.value && mode.value !== 'expiredLink'),
    signIn,
    newAccount,
    smsReset,
    linkRequest,
    newPassword,

    newAccountBeingCreated,
    withPassword,
    loginProviders: computed(() =>
      enabledProviders.value.filter(
        (name) => mode.value === 'signIn' && (!providerName.value || name === providerName.value),
      ),
    ),
    registerProviders: computed(() => (mode.value === 'newAccount' ? enabledProviders.value : [])),
    /** In a new account the fields wait until the user chose to fill them in. */
    showsAccountFields: computed(
      () => newAccount.manualEntry || !(isEnabled('GOOGLE') || isEnabled('MICROSOFT')),
    ),
    showsRememberMe: computed(() => !appInfo.value?.disableRememberMe),
    showsPasswordHelp: computed(() => withPassword.value && mode.value === 'signIn'),
    canGoToServer: computed(
      () => withPassword.value && deviceDetectorService.isPhoneApp && !newAccountBeingCreated.value,
    ),
    canSwitch: computed(() => withPassword.value && !!appInfo.value?.allowManagingEntityGeneration),

    showOauthRegisterFailedAlert,
    /** The registration failed because its e-mail address has an account already. */
    accountPresent: !!oauthRegisterUnsuccessfulReason?.includes('WRONG_USERNAME_OR_PASSWORD'),

    showLogin: () => show('signIn'),
    showCreateNewAccount() {
      show('newAccount')
      newAccount.validateEmail()
    },
    sendMailNewPasswordUrl() {
      show('signIn')
      linkRequest.open()
    },
    async createNewAccountFromForm() {
      if (await newAccount.createNewAccountFromForm()) show('accountReady')
    },
    async createNewAccountFromOauth() {
      const { oauthProvider } = createManagingEntity ?? {}
      if (!createManagingEntity || !(await newAccount.createNewAccountFromOauth(createManagingEntity))) return
      show('signIn')
      const provider = providerText(oauthProvider)
      if (isProvider(oauthProvider)) providerName.value = oauthProvider
      myalert('success', t('LOGIN.OAUTH.LOGIN_USING_OAUTH_AFTER_ACCOUNT_CREATION', { provider }))
    },
    submitNewPasswordCancel() {
      show('signIn')
      myalert('info', t('LOGIN.PASSWORD_CREATION_CANCELLATION'))
    },
    async gotoServer() {
      await forgetOfflineAnswers().catch(() => {})
      forgetServer()
      localStorage.removeItem(serverKey)
      location.assign('./server-picker')
    },
    async tryAgain() {
      clearCache()
      page.appInfo = undefined
      await readServerInfo()
    },

    async start() {
      events.on('serviceUnavailable', () => {
        serviceUnavailable.value = true
        // The notice says all there is to say, and on a phone a toast would cover it.
        for (const { id } of [...toasts]) dismissToast(id)
      })
      window.addEventListener('pageshow', ({ persisted }) => persisted && comeBack())
      // Whoever comes here for the first time had no session.
      if (parameters.sessionEnded && storedSession.profile.load()) myalert('info', t('LOGIN.SESSION_ENDED'))
      if (mode.value === 'newAccount') newAccount.validateEmail()
      const checked = mode.value === 'newPassword' ? newPassword.isUsable() : true
      await readServerInfo()
      if (!(await checked)) mode.value = 'expiredLink'
    },
  })
  return login
}

export type Login = ReturnType<typeof createLogin>
export const loginKey: InjectionKey<Login> = Symbol('login')
export const useLogin = (): Login => inject(loginKey)!
