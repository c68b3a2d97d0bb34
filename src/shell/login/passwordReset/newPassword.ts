import { computed, reactive, ref } from 'vue'
import { checkPasswordLink, setPasswordFromLink } from '@/core/session/login/signInRequests'
import { findText, t } from '@/ui/translate'

/** Setting a password with the token of a mailed link. */
export function useNewPassword(token: string) {
  const newPassword = ref('')
  const newPasswordRepeat = ref('')
  const progress = ref<'open' | 'sending' | 'done'>('open')
  const attempted = ref(false)
  const faultCodes = ref<string[]>([])
  const differs = computed(() => newPassword.value !== newPasswordRepeat.value)

  async function submitNewPassword(): Promise<void> {
    attempted.value = true
    if (progress.value !== 'open' || !newPassword.value || differs.value) return
    progress.value = 'sending'
    const answer = await setPasswordFromLink(token, newPassword.value)
    progress.value = answer.ok && answer.data.successful ? 'done' : 'open'
    faultCodes.value = (answer.ok && answer.data.faultCodes) || []
  }

  return reactive({
    newPassword,
    newPasswordRepeat,
    progress,
    showsDifference: computed(() => attempted.value && differs.value),
    /** The password rules that the last try broke, each once. */
    alertContent: computed(() =>
      [...new Set(faultCodes.value)]
        .map(
          (code) =>
            findText(`LOGIN.PASSWORD_FAULTCODES.${code}`) ?? t('LOGIN.PASSWORD_FAULTCODES.ILLEGAL_MATCH'),
        )
        .join(' '),
    ),
    submitNewPassword,
    /** False when the link is too old or was used; a server that can't tell will say so later. */
    async isUsable(): Promise<boolean> {
      const answer = await checkPasswordLink(token)
      return answer.ok ? answer.data.valid : answer.status !== 404
    },
  })
}
