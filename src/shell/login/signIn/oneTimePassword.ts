import { computed, reactive, ref } from 'vue'
import { clock } from '@/ui/clock'

const defaultSeconds = 180

/** A time value that reads as the given number of seconds when it is shown as minutes and seconds. */
export const counterFilter = (seconds: number): number => new Date(2021, 0, 1, 0, 0, seconds).getTime()

const twoDigits = (value: number) => String(value).padStart(2, '0')

export function counterText(seconds: number): string {
  const time = new Date(counterFilter(seconds))
  return `${twoDigits(time.getMinutes())}:${twoDigits(time.getSeconds())}`
}

/** The password that the server sends by SMS, and the time left to type it. */
export function useOneTimePassword() {
  const showSmsOtp = ref(false)
  const filteredCellPhone = ref('')
  const smsOtpCounter = ref(0)
  const otpSmsResult = ref('')
  let stop = () => {}

  function count(until: number): void {
    smsOtpCounter.value = Math.max(0, Math.ceil((until - clock.now()) / 1000))
    if (smsOtpCounter.value > 0) return
    stop()
    otpSmsResult.value = ''
  }

  return reactive({
    showSmsOtp,
    filteredCellPhone,
    smsOtpCounter,
    otpSmsResult,
    expired: computed(() => showSmsOtp.value && smsOtpCounter.value === 0),
    /** Takes the masked phone number and the seconds left as the server names them. */
    start([cellPhone, seconds]: unknown[] = []) {
      showSmsOtp.value = true
      otpSmsResult.value = ''
      filteredCellPhone.value = cellPhone ? String(cellPhone) : ''
      const until = clock.now() + (Number(seconds) || defaultSeconds) * 1000
      stop()
      stop = clock.every(1000, () => count(until))
      count(until)
    },
  })
}
