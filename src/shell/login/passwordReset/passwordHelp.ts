import { computed, reactive, ref, type Ref } from 'vue'
import type { RestResult } from '@/core/http/types'
import { serviceMessages } from '@/core/serviceMessages'
import {
  captchaWanted,
  sendPasswordBySms,
  sendPasswordLink,
  type PasswordHelpAnswer,
} from '@/core/session/login/signInRequests'
import { useCaptcha } from '../signIn/captcha'
import { cellPhoneLength } from './cellPhone'

/** A request for a new password: closed, being filled in, on its way, done. */
function useRequest() {
  const progress = ref<'closed' | 'open' | 'sending' | 'sent'>('closed')
  const attempted = ref(false)
  const captcha = useCaptcha()
  const done = ref<string>()

  return {
    progress,
    attempted,
    captcha,
    /** What the server says it did. */
    outcome: computed(() => done.value && serviceMessages.find(`SERVER.${done.value}`)),
    captchaMessage: computed(() =>
      attempted.value && !captcha.captcha ? serviceMessages.find(`SERVER.${captchaWanted}`) : undefined,
    ),
    open(): void {
      progress.value = 'open'
      attempted.value = false
      captcha.refreshCaptcha()
    },
    close(): void {
      progress.value = 'closed'
    },
    /** Sends once at a time, and only with everything filled in. */
    async submit(
      complete: boolean,
      send: () => Promise<RestResult<PasswordHelpAnswer | null>>,
    ): Promise<void> {
      attempted.value = true
      if (progress.value !== 'open' || !complete || !captcha.captcha.trim()) return
      progress.value = 'sending'
      const answer = await send()
      if (progress.value !== 'sending') return
      // A new picture has not been answered wrongly yet.
      attempted.value = false
      if (answer.ok) done.value = answer.data?.Def
      else captcha.refreshCaptcha()
      progress.value = answer.ok ? 'sent' : 'open'
    },
  }
}

/** A new password by SMS, for the account named in the sign-in form. */
export function useSmsReset(accountName: Ref<string>) {
  const { submit, ...request } = useRequest()
  const cellPhone = ref('')
  const ready = computed(() => cellPhone.value.length === cellPhoneLength && accountName.value.trim() !== '')

  return reactive({
    ...request,
    cellPhone,
    ready,
    resetPassword: () =>
      submit(ready.value, () =>
        sendPasswordBySms({
          accountName: accountName.value.trim(),
          cellPhone: cellPhone.value,
          ...request.captcha.answer(),
        }),
      ),
  })
}

/** A mailed link with which a new password can be set. */
export function useLinkRequest() {
  const { submit, ...request } = useRequest()
  const emailForPasswordReset = ref('')
  const emailForPasswordResetRepeat = ref('')

  const emails = () =>
    [emailForPasswordReset.value, emailForPasswordResetRepeat.value].map((text) => text.trim())
  const missing = (email?: string) => (email ? undefined : 'LOGIN.EMAIL_ADDRESS_IS_EMPTY')
  const errors = computed((): { email?: string; repeat?: string } => {
    const [email, repeat] = emails()
    const differs = email === repeat ? undefined : 'LOGIN.EMAIL_ADDRESS_IS_NOT_THE_SAME'
    return { email: missing(email), repeat: missing(repeat) ?? differs }
  })

  return reactive({
    ...request,
    emailForPasswordReset,
    emailForPasswordResetRepeat,
    /** Keys of what is wrong with the two fields, once the user tried to send them. */
    errors: computed(() => (request.attempted.value ? errors.value : {})),
    requestNewPassword: () =>
      submit(!errors.value.email && !errors.value.repeat, () => {
        const [email = '', emailRepeat = ''] = emails()
        return sendPasswordLink({ email, emailRepeat, ...request.captcha.answer() })
      }),
  })
}
