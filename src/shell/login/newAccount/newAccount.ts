/*
 * Holds the state of the form for a new account and sends its requests. The caller runs
 * validateEmail whenever the account name changes, since nothing here watches that ref. Creating
 * from the form, creating from an OAuth registration and leaving for a provider share one busy
 * flag, so a second request can't start while one is on its way.
 */
import { computed, reactive, ref, type Ref } from 'vue'
import type { OauthProvider } from '@/core/session/login/loginService'
import {
  checkEmail,
  createAccount,
  createAccountFromOauth,
  registerWithOauth,
  type OauthRegistration,
} from '@/core/session/login/signInRequests'
import { clock } from '@/ui/clock'

const typingPause = 400
const organisationMinLength = 5
const looksLikeEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(text)

/** A new account with its tenant: typed in, or begun at an OAuth provider. */
export function useNewAccount(accountName: Ref<string>) {
  const givenName = ref('')
  const surname = ref('')
  const managingEntityName = ref('')
  const manualEntry = ref(false)
  const invalidEmail = ref(false)
  const emailAlreadyPresent = ref(false)
  const emailValidationCompleted = ref(false)
  const accountBeingCreated = ref(false)
  let stopCheck = () => {}

  /** Asks the server once typing pauses; an answer that a later change overtook is dropped. */
  function validateEmail(): void {
    // Ends the previous check in both of its stages: a timer still waiting never fires, and a
    // request already sent finds its `current` false.
    stopCheck()
    const email = accountName.value.trim()
    // An empty field is not called invalid, but its validation doesn't complete either, so
    // emailAccepted stays false.
    invalidEmail.value = email !== '' && !looksLikeEmail(email)
    emailAlreadyPresent.value = false
    emailValidationCompleted.value = false
    if (!email || invalidEmail.value) return
    let current = true
    const stopTimer = clock.after(typingPause, async () => {
      const answer = await checkEmail(email)
      if (!current) return
      // Without an answer the server finds out when the account is created.
      invalidEmail.value = answer.ok && !answer.data.valid
      emailAlreadyPresent.value = answer.ok && answer.data.present
      // Set after a failed request too; both fault flags are false then, so emailAccepted becomes
      // true and the user can go on.
      emailValidationCompleted.value = true
    })
    stopCheck = () => {
      current = false
      stopTimer()
    }
  }

  /** One request at a time; true when it went through. */
  async function create(send: () => Promise<{ ok: boolean }>): Promise<boolean> {
    if (accountBeingCreated.value) return false
    accountBeingCreated.value = true
    const { ok } = await send()
    accountBeingCreated.value = false
    return ok
  }

  // Trimmed in one place, so that the checks for completeness judge the same text that is sent; a
  // name of blanks counts as missing.
  const texts = () => ({
    accountName: accountName.value.trim(),
    givenName: givenName.value.trim(),
    surname: surname.value.trim(),
    managingEntityName: managingEntityName.value.trim(),
  })

  return reactive({
    accountName,
    givenName,
    surname,
    managingEntityName,
    manualEntry,
    invalidEmail,
    emailAlreadyPresent,
    emailValidationCompleted,
    accountBeingCreated,
    emailAccepted: computed(
      () => emailValidationCompleted.value && !invalidEmail.value && !emailAlreadyPresent.value,
    ),
    complete: computed(() => Object.values(texts()).every(Boolean)),
    organisationComplete: computed(() => texts().managingEntityName.length >= organisationMinLength),
    validateEmail,
    createNewAccountFromForm: () => create(() => createAccount(texts())),
    createNewAccountFromOauth: (registration: OauthRegistration) =>
      create(() =>
        createAccountFromOauth({ ...registration, managingEntityName: texts().managingEntityName }),
      ),
    /** Stays busy while the browser leaves for the provider. */
    async registerWithProvider(provider: OauthProvider): Promise<void> {
      if (accountBeingCreated.value) return
      accountBeingCreated.value = true
      // The result becomes the busy flag itself: true keeps further requests blocked, false frees
      // the form for another try.
      accountBeingCreated.value = await registerWithOauth(provider)
    },
  })
}
