import type { TulanRecord } from '@/core/records/types'
import type { CustomEmployeeGroupBasedRequirementStrategy } from '../group/employeeGroup'

export const triggerClass = 'com.halvestor.tulan.model.trigger.TriggeredEventDefinition'

export const mailToEmployee =
  'com.halvestor.tulan.model.trigger.communication.EmailToEmployeeWhoTransitionedToOrFromCustomEmployeeGroupEventDefinition'
export const mailToAddresses =
  'com.halvestor.tulan.model.trigger.communication.EmailToSpecifiedPartiesCustomEmployeeGroupEventDefinition'

/** A stored trigger has one of these in `_class`. */
export const triggerClasses = [mailToEmployee, mailToAddresses]

/** An e-mail that the server sends when an employee enters or leaves one of some groups. */
export interface TriggeredEventDefinition extends TulanRecord {
  description?: string
  transitionType?: 'ADD' | 'REMOVE'
  requirementStrategy?: CustomEmployeeGroupBasedRequirementStrategy
  /** The e-mail's subject. */
  header?: string
  content?: string
  /** The server spells it so. */
  commaSeperatedEmails?: string
}
