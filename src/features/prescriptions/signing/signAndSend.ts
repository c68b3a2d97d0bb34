import { openDialog } from '@/ui/dialogs/dialogs'

/** Something that the server sends to a national system, signed by the application on the user's computer. */
export interface SignedSend<Answer> {
  /** Key of the button that sends. */
  label: string
  /** Key of what is said meanwhile. */
  waiting: string
  /** Asks the server to sign and send. */
  send(): Promise<Answer>
  /**
   * Reads again what this has changed. A text says why the national system has not accepted it. There is no
   * answer when sending has failed: the system may have it all the same, and would refuse it a second time.
   */
  readAgain?(answer?: Answer): Promise<string | undefined>
}

/**
 * Checks the signing application, sends, and reads again, all in one dialog that also helps to start the
 * application. Resolves once it is accepted, and with nothing when the user gave up before.
 *
 * @example
 * const sent = await signAndSend({
 *   label: 'DIRECTIVE.VELSIGN.BG',
 *   waiting: 'DIRECTIVE.VELSIGN.BBY',
 *   send: () => post('ibys/action/send-ibys', { data: request }),
 * })
 * if (sent) show(sent.answer)
 */
export async function signAndSend<Answer>(
  order: SignedSend<Answer>,
): Promise<{ answer: Answer } | undefined> {
  const { default: SigningDialog } = await import('./SigningDialog.vue')
  return openDialog(SigningDialog, { order })
}
