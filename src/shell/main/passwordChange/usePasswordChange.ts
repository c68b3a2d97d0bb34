import { computed, reactive, ref } from 'vue'
import { myrest } from '@/core/http/myrest'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import type { Home } from '@/core/session/homeService'
import { forgetUser } from '@/core/session/login/loginService'
import type { PasswordChangeAnswer } from '@/core/session/login/signInRequests'
import { useNavigation } from '@/framework/router/router'
import { myalert } from '@/ui/messages/myalert'
import { findText, t } from '@/ui/translate'

interface Answer extends PasswordChangeAnswer {
  /** The tenant's password rules, by name. */
  strategyType?: string
  /** How many earlier passwords may not be used again. */
  restrictToLast?: number
}

const shortest = 6

const textOfFault = (code: string): string =>
  findText(`LOGIN.PASSWORD_FAULTCODES.${code}`) ?? t('LOGIN.PASSWORD_FAULTCODES.ILLEGAL_MATCH')

/** Why a password was refused, and the rules it has to follow. */
function explain({ faultCodes = [], strategyType = '', restrictToLast = 0 }: Answer): string[] {
  if (!faultCodes.length) return []
  return [
    [...new Set(faultCodes)].map(textOfFault).join(' '),
    findText(`FORMS.PASSWORD.PASSWORD_STRATEGY_DESC.${strategyType}`) ?? '',
    restrictToLast > 0 ? t('FORMS.PASSWORD.RESTRICT_TO_LAST', { restrict: restrictToLast }) : '',
  ].filter(Boolean)
}

/** The form with which the signed-in user sets a new password; afterwards the work goes on at `home`. */
export function usePasswordChange(home: Home) {
  const { go } = useNavigation()
  const password1 = ref('')
  const password2 = ref('')
  const alertContent = ref<string[]>([])
  const isSending = ref(false)

  async function leave(): Promise<void> {
    myalert('pop-success', t('LOGIN.PASSWORD_HAS_BEEN_SAVED'))
    // It would sign in with the old password.
    forgetUser()
    delete page.user?.account.passwordExpirationDate
    authService.clear()
    await go(home.stateName, home.stateParams)
  }

  async function submit(): Promise<void> {
    if (isSending.value) return
    alertContent.value = []
    if (password1.value !== password2.value) {
      alertContent.value = [t('LOGIN.PASSWORDS_MUST_MATCH')]
      return
    }
    isSending.value = true
    const answer = await myrest<Answer>({
      method: 'POST',
      root: 'tulan',
      segments: ['user', 'change-password-v2'],
      data: { key: 'new', value: password1.value },
    })
    isSending.value = false
    if (!answer.ok) return
    if (answer.data.successful) await leave()
    else alertContent.value = explain(answer.data)
  }

  return reactive({
    password1,
    password2,
    alertContent,
    isSending,
    isComplete: computed(() => Math.min(password1.value.length, password2.value.length) >= shortest),
    submit,
  })
}
