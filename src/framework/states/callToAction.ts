import type { ModuleCondition } from '@/catalog'
import type { StateParams } from '@/framework/router/router'
import type { ButtonStyle } from '@/ui/dialogs/dialogs'

/** What the user may want to do next; its button does one of the four things. */
export interface NextStep {
  /** Key of the button's text, or the text itself. */
  name: string
  style?: ButtonStyle
  /** Opens this state. A parameter without a value is asked for on the way. */
  sref?: string
  srefOpts?: StateParams
  /** The button shows that it runs until a promise settles. */
  click?(): unknown
  /** Opens this address. */
  href?: string
  /** Address of a document to send by e-mail. */
  sendMail?: string
  /** The step is offered only with these modules. */
  module?: ModuleCondition
  hidden?: boolean
}
