import { computed, reactive, ref } from 'vue'
import { captchaImage, newCaptcha, type CaptchaAnswer } from '@/core/session/login/signInRequests'

/** A captcha image with the text read from it; hidden until it is first refreshed. */
export function useCaptcha() {
  const checkCaptcha = ref('')
  const captcha = ref('')
  return reactive({
    captcha,
    captchaImageUrl: computed(() => checkCaptcha.value && captchaImage(checkCaptcha.value)),
    refreshCaptcha() {
      checkCaptcha.value = newCaptcha()
      captcha.value = ''
    },
    answer: (): CaptchaAnswer =>
      checkCaptcha.value ? { captcha: captcha.value.trim(), checkCaptcha: checkCaptcha.value } : {},
  })
}

export type Captcha = ReturnType<typeof useCaptcha>
