import { computed, reactive, ref, type Ref } from 'vue'
import { isRecord } from '@/core/http/calls'
import { showMessage } from '@/core/http/failureMessages'
import { RestFailure } from '@/core/http/myrest'
import type { ServerFailure } from '@/core/http/types'
import { page } from '@/core/page'
import { serviceMessages } from '@/core/serviceMessages'
import {
  forgetUser,
  localLogin,
  loginWithOauth,
  rememberedUser,
  rememberUser,
  type LoginData,
  type OauthProvider,
} from '@/core/session/login/loginService'
import { captchaWanted, credentialRefusals, oneTimePasswordWanted } from '@/core/session/login/signInRequests'
import { releaseSession } from '@/core/session/sessionOwner'
import { storedSession } from '@/core/session/storedSession'
import { events } from '@/ui/events'
import { myalert } from '@/ui/messages/myalert'
import { beginWaiting } from '@/ui/waiting/waiting'
import { useCaptcha } from './captcha'
import { useOneTimePassword } from './oneTimePassword'

export type SignInField = 'accountName' | 'accountPassword' | 'captcha' | 'otpSmsResult'

/** The field that a refusal is about; every other refusal concerns the sign-in as a whole. */
const fieldOfRefusal: Record<string, SignInField> = {
  NO_SUCH_ACCOUNT: 'accountName',
  WRONG_PASSWORD: 'accountPassword',
  [captchaWanted]: 'captcha',
  [oneTimePasswordWanted]: 'otpSmsResult',
}

export interface Refusal extends ServerFailure {
  field?: SignInField
  /** What the field held then: the refusal is over when the user changes it. */
  value?: string
  /** The server asks for something for the first time; nothing was wrong. */
  isQuestion: boolean
}

/** Makes room for the next user of this device. */
function replaceLastUser(accountName = ''): void {
  const lastEmail = storedSession.profile.load()?.account.email?.toLowerCase()
  if (lastEmail === accountName.toLowerCase()) return
  // Tabs that are still open would go on working in the new session. Some sign in with a name, which tells nothing.
  if (lastEmail && accountName.includes('@')) releaseSession()
  // What is stored of the last user would serve the next one too if the connection broke now.
  storedSession.forget()
}

/** Signing in with the form or through a provider. */
export function useSignIn(accountName: Ref<string>, refusedProvider?: string) {
  const remembered = rememberedUser()
  const accountPassword = ref('')
  const remember = ref(!!remembered.accountName)
  const captcha = useCaptcha()
  const oneTimePassword = useOneTimePassword()
  const refusal = ref<Refusal>()
  /** The provider whose sign-in came to nothing. */
  const oauthFailure = ref(refusedProvider)
  const endWaiting = ref<() => void>()
  // Else every start of the main page would lead to that provider again.
  if (refusedProvider) forgetUser()

  /** The server may have switched it off since; nobody could untick it then. */
  const isToBeRemembered = () => remember.value && !page.appInfo?.disableRememberMe

  const valueOf = (field: SignInField): string =>
    ({
      accountName: accountName.value,
      accountPassword: accountPassword.value,
      captcha: captcha.captcha,
      otpSmsResult: oneTimePassword.otpSmsResult,
    })[field]

  function formData(): LoginData {
    const name = accountName.value.trim()
    return {
      // What else is remembered belongs to that account only.
      ...(name === remembered.accountName && remembered),
      accountName: name,
      accountPassword: accountPassword.value,
      ...captcha.answer(),
      otpSmsResult: oneTimePassword.otpSmsResult.trim() || undefined,
    }
  }

  function startWaiting(): boolean {
    if (endWaiting.value) return false
    endWaiting.value = beginWaiting('login')
    refusal.value = undefined
    myalert()
    return true
  }

  function stopWaiting(): void {
    endWaiting.value?.()
    endWaiting.value = undefined
  }

  async function login(): Promise<void> {
    if (!startWaiting()) return
    const loginData = formData()
    try {
      await localLogin({ loginData })
    } catch (failure) {
      refuse(failure)
      return stopWaiting()
    }
    replaceLastUser(loginData.accountName)
    if (isToBeRemembered()) await rememberUser(loginData)
    else forgetUser()
    location.assign('./main')
  }

  function refuse(failure: unknown): void {
    const { status, data: body } = failure instanceof RestFailure ? failure : { status: -1, data: null }
    const data: ServerFailure = isRecord(body) ? body : {}
    const field = fieldOfRefusal[data.Def ?? '']
    const isQuestion =
      field === 'captcha' ? !captcha.captchaImageUrl : field === 'otpSmsResult' && !valueOf(field)
    if (captcha.captchaImageUrl || field === 'captcha') captcha.refreshCaptcha()
    if (field === 'otpSmsResult') oneTimePassword.start(data.DefParams)
    refusal.value = { ...data, field, value: field && valueOf(field), isQuestion }
    if (!field) showRefusal(status, data)
  }

  function showRefusal(status: number, { Def, DefParams }: ServerFailure): void {
    const names: Record<number, string> = { 0: 'GENERAL.STATUS_0', 401: 'SERVER.NOT_AUTHENTICATED' }
    const name = Def ? `SERVER.${Def}` : names[status]
    if (!name || !showMessage('error', name, DefParams)) showMessage('error', 'SERVER.INTERNAL_SERVER_ERROR')
    if (Def === 'STARTUP_NOT_FINISHED' || (!Def && status >= 500)) events.emit('serviceUnavailable')
  }

  async function loginWithProvider(provider: OauthProvider, forcePrompt = false): Promise<void> {
    if (!startWaiting()) return
    oauthFailure.value = undefined
    const loginData = formData()
    if (isToBeRemembered() && loginData.accountName)
      await rememberUser({ accountName: loginData.accountName, oauth: provider })
    else forgetUser()
    // Who comes back from there is not known yet.
    if (await loginWithOauth({ provider, loginData, forcePrompt })) return storedSession.forget()
    oauthFailure.value = provider
    stopWaiting()
  }

  return reactive({
    accountName,
    accountPassword,
    remember,
    captcha,
    oneTimePassword,
    refusal,
    oauthFailure,
    waiting: computed(() => !!endWaiting.value),
    credentialsRefused: computed(() => credentialRefusals.includes(refusal.value?.Def ?? '')),
    login,
    loginWithProvider,
    stopWaiting,
    /** Why the server refused what a field holds. */
    messageFor(field: SignInField): string | undefined {
      const { Def, DefParams, value, field: refused } = refusal.value ?? {}
      if (refused !== field || valueOf(field) !== value) return undefined
      return serviceMessages.find(`SERVER.${Def}`, DefParams)
    },
  })
}
