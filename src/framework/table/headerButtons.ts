import type { RightCondition } from '@/catalog'
import { viewer } from '@/core/session/viewer'
import type { ButtonStyle } from '@/ui/dialogs/dialogs'
import { type Condition, isGranted } from './columns'

/** A button above a table. Declare several as `HeaderButton[]`, or the compiler takes their rights for any text. */
export interface HeaderButton extends Condition {
  label: string
  /**
   * The button shows that it runs until a promise settles. One that exports gets the ids of the rows that a search has
   * left, if the user has searched.
   */
  click(foundIds?: string[]): unknown
  when?: () => boolean
  style?: ButtonStyle
  icon?: string
  /** Makes a new row; a table without rows offers it once more. */
  creates?: boolean
  /** Stands in the export menu. */
  exports?: boolean
  testId?: string
}

interface CreateButton extends HeaderButton {
  permission: RightCondition
}

/** Makes a new one of the records that a page lists. */
export const createButton = (button: CreateButton): HeaderButton => ({
  creates: true,
  icon: 'fa-plus',
  style: 'primary',
  testId: 'create-button',
  ...button,
})

/** Employees who only serve themselves get none, unless the table says so. */
export const visibleButtons = (buttons: readonly HeaderButton[], forEmployees = false): HeaderButton[] =>
  !forEmployees && viewer()?.isEmployeeUser()
    ? []
    : buttons.filter((button) => isGranted(button) && (!button.when || button.when()))
