/*
 * Defines the settings entry, whose children are limited one by one through modules, rights or a
 * look at the user. The parent sets no condition itself, and profile sets none either.
 */
import type { MenuEntry } from './menuEntry'

export const settings: MenuEntry = {
  label: 'MENU.SETTINGS.SETTINGS',
  icon: 'fa-gear',
  subItems: [
    {
      label: 'MENU.SETTINGS.ENT_SETTINGS',
      sref: 'managing-entity.corporate-settings',
      icon: 'fa-sitemap',
      module: { anyOf: ['SAFETY', 'SUSTAINABILITY'] },
      permission: 'UI_HIERARCHY',
    },
    {
      label: 'MENU.SETTINGS.MODULES',
      sref: 'managing-entity.modules',
      icon: 'fa-cubes',
      // Reads length directly, so managingEntities must be an array, if an empty one.
      visible: ({ user }) => user.managingEntities.length > 0,
      module: { allOf: [{ not: 'PHARMACOVIGILANCE' }, { not: 'PHARMA' }] },
    },
    { label: 'MENU.SETTINGS.USERS', sref: 'users', icon: 'fa-user-gear', permission: 'USER_LIST' },
    {
      label: 'MENU.SETTINGS.USER_CREATE',
      sref: 'user-detail',
      // An explicit null, not the id of an open user. The entry is for those who may create users
      // but not list them; whoever holds USER_LIST gets the users entry above instead.
      params: () => ({ userId: null }),
      icon: 'fa-user-plus',
      permission: { allOf: ['USER_CREATE', { not: 'USER_LIST' }] },
    },
    {
      label: 'MENU.SETTINGS.PROFILE',
      sref: 'user.main',
      // Takes the context's user, not selectedUser, and without optional chaining, so account has
      // to be present.
      params: ({ user }) => ({ userId: user.account._id }),
      testId: 'menu-item-user.main({userId:user.account._id})',
      icon: 'fa-user',
    },
    {
      label: 'MENU.SETTINGS.HELP',
      sref: 'help',
      icon: 'fa-circle-question',
      module: { allOf: [{ not: 'PHARMACOVIGILANCE' }, { not: 'PHARMA' }] },
    },
    {
      label: 'MENU.SETTINGS.EVENT_LOGS',
      sref: 'event-logs',
      icon: 'fa-clock-rotate-left',
      permission: 'EVENT_LOG_LIST',
    },
    {
      label: 'MENU.SETTINGS.USER_COMM_LOG',
      sref: 'user-comm-log',
      icon: 'fa-envelope-open-text',
      permission: 'USER_COMM_LOG_LIST',
    },
  ],
}
