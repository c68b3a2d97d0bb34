/*
 * Gives tasks, forms, messages, suggestions, command requests and managed resources their icon,
 * link style and, for some, a page address and translation key. The value map holds the entries
 * themselves, and the key map leads class names to them, so that a FormInputItem is shown with the
 * entry of FORM_INPUT_ITEM. Renaming a key of the value map means changing the aliases that point
 * to it as well.
 */
import type { TypeInfoTable } from '../typeInfoEntry'

/**
 * The address of FORM_INPUT_ITEM is in ordinary quotes on purpose of its places:
 * "${entityArrayItem.parentId}" and the others remain text here, and backticks would make
 * JavaScript evaluate them while the module loads. The three message classes differ in their
 * translation key alone. The two suggestion classes have equal entries, and one is also an alias
 * of the other, so they have to be changed together to look the same.
 */
export const system: TypeInfoTable = {
  valueMap: {
    MANAGED_RESOURCE: { icon: 'fa-cloud', clazz: 'text-info', name: 'RESOURCE' },
    TASK: { href: 'task', icon: 'fa-check-square', clazz: 'text-success', name: 'BREADCRUMB.TASKS' },
    REMINDER: { icon: 'fa-bell', clazz: 'text-danger' },
    FORM_INPUT_ITEM: {
      href: 'form//${entityArrayItem.parentId}?formInputItemFocus=${entityArrayItem.formInputItemFocus}&entityId=${entityArrayItem.entityId}',
      icon: 'fa-file-alt',
      clazz: 'text-success',
      name: 'ENTITY_STEMMING_ALIAS.FormInputItem',
    },
    'com.halvestor.tulan.model.form.filled.FilledFormWithPreventiveActionsDto': {
      href: 'form/',
      icon: 'fa-file-alt',
      clazz: 'text-success',
    },
    'com.halvestor.tulan.model.simpletask.SimpleProcessDefinition': { icon: 'fa-cogs', clazz: 'text-danger' },
    'com.halvestor.tulan.model.simpletask.SimpleTask': {
      href: 'task',
      icon: 'fa-cogs',
      clazz: 'text-danger',
      name: 'TASKS',
    },
    'com.halvestor.tulan.model.communication.SmsCommunicationMessage': {
      icon: 'fa-envelope',
      clazz: 'text-success',
      name: 'FORMS.COMMUNICATION_MESSAGE.TYPE.SMS',
    },
    'com.halvestor.tulan.model.communication.MailCommunicationMessage': {
      icon: 'fa-envelope',
      clazz: 'text-success',
      name: 'FORMS.COMMUNICATION_MESSAGE.TYPE.EMAIL',
    },
    'com.halvestor.tulan.model.communication.SystemNotificationCommunicationMessage': {
      icon: 'fa-envelope',
      clazz: 'text-success',
      name: 'FORMS.COMMUNICATION_MESSAGE.TYPE.SYSTEM_NOTIFICATION',
    },
    'com.halvestor.tulan.model.ai.suggestion.AiNewOwnableEntitySuggestionResult': {
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
      name: 'BREADCRUMB.AI',
    },
    'com.halvestor.tulan.model.ai.suggestion.PreventiveAiNewEntitySuggestionResult': {
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
      name: 'BREADCRUMB.AI',
    },
    'com.halvestor.tulan.model.command.AbstractCommandRequest': {
      href: 'command-request',
      icon: 'fa-thumbs-up',
      clazz: 'text-warning',
      name: 'COMMAND.HEADER',
    },
  },
  keyMap: {
    'com.halvestor.tulan.model.form.FormInputItem': 'FORM_INPUT_ITEM',
    'com.halvestor.tulan.model.ai.suggestion.PreventiveAiNewEntitySuggestionResult':
      'com.halvestor.tulan.model.ai.suggestion.AiNewOwnableEntitySuggestionResult',
    'com.halvestor.tulan.model.resource.ManagedResource': 'MANAGED_RESOURCE',
  },
}
