/*
 * Describes supporting record classes such as logs, histories, delegations and saved templates.
 * Most name just the few operations that have a right, and registryEntry sets the remaining ones
 * to null. The list comes last in recordTypes, so if a class were also listed in another area, the
 * entry here would win in the registry's map.
 */
import { tenantOwned, named } from '../interfaceGroups.ts'
import { defineRecordTypes, rightsOf } from '../recordType.ts'

/**
 * Leaving module out differs from null: ENTITY_HISTORY then requires a module of that same name,
 * while null requires none. Likewise rights: {} gives no rights at all, but omitting rights would
 * give all seven. For EVENT_LOG, rightsOf yields EVENT_LOG_LIST alone, the right that the settings
 * menu asks for.
 */
export const system = defineRecordTypes([
  {
    class: 'integration.excel.ExcelUploadConfig',
    path: 'excel-upload-config',
    name: 'EXCEL_UPLOAD_CONFIG',
    module: null,
    rights: {},
    interfaces: [tenantOwned],
  },
  {
    class: 'log.EventLog',
    path: 'event-log',
    name: 'EVENT_LOG',
    module: null,
    rights: rightsOf('EVENT_LOG', 'list'),
    interfaces: ['CreatedByActorEntity', 'CreationDatedEntity', 'Nameable', 'OwnableEntity'],
  },
  {
    class: 'model.ai.suggestion.AiNewOwnableEntitySuggestionResult',
    path: 'ai-new-entity-suggestion-result',
    name: 'AI_SUGGESTION',
    module: null,
    rights: {},
    interfaces: ['AiProducedContent', 'CreationDatedEntity', 'OwnableEntity'],
  },
  {
    class: 'model.auth.AbstractAuthorizationDelegation',
    path: 'auth-delegation',
    name: 'AUTHORIZATION_DELEGATION',
    rights: rightsOf('AUTHORIZATION_DELEGATION', 'create'),
    interfaces: ['CreatedByActorEntity', 'CreationDatedEntity', 'OwnableEntity'],
  },
  {
    class: 'model.communication.UserCommunicationMessage',
    path: 'user-communication-log',
    name: 'USER_COMM_LOG',
    module: null,
    rights: rightsOf('USER_COMM_LOG', 'list'),
    interfaces: ['CreationDatedEntity', 'OwnableEntity'],
  },
  {
    class: 'model.history.AbstractEntityHistory',
    path: 'entity-history',
    name: 'ENTITY_HISTORY',
    rights: rightsOf('ENTITY_HISTORY', 'list'),
    interfaces: ['CreatedByActorEntity', 'CreationDatedEntity', 'OwnableEntity'],
  },
  {
    class: 'model.integration.IntegrationTransaction',
    path: 'integration-transaction',
    name: 'INTEGRATION_TRANSACTION',
    module: 'INTEGRATION_HR',
    rights: rightsOf('INTEGRATION_TRANSACTION', 'read', 'list'),
    interfaces: ['CreatedByActorEntity', 'CreationDatedEntity', 'OwnableEntity'],
  },
  {
    class: 'model.template.AbstractUserSavedInfoTemplate',
    path: 'user-saved-info-template',
    name: 'USER_SAVED_INFO_TEMPLATE',
    module: null,
    rights: rightsOf('USER_SAVED_INFO_TEMPLATE', 'create', 'list', 'modifyOwned', 'deleteOwned'),
    interfaces: [tenantOwned, named],
  },
])
