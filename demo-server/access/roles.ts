/*
 * Decides which rights a role gives and answers, for a user's role ids, whether a right is held. A
 * role's `gives` is a test on the right's id, written as a pattern of what it gives or as
 * everything but what certain patterns take away. On loading, these tests run once over
 * `rightIds`, widened by `includedRights`, and the results are kept in `granted`. `permissionsOf`
 * and `holdsRight` read only those sets, so a right missing from `rightIds` is held by nobody
 * there.
 */
import { includedRights } from '../../src/catalog/includedRights.ts'
import { rightIds } from './rights.ts'

export interface Role {
  _id: string
  name: string
  /** Whether the role gives a right. */
  gives: (rightId: string) => boolean
}

/**
 * The patterns here carry no `g` flag; with it, `test` would remember its position between calls
 * and could answer differently for the same id.
 */
const matching = (pattern: RegExp) => (id: string) => pattern.test(id)

/** Rights that change what a page shows for special customers, so nobody has them by being powerful. */
const substitutes = /KPI_SUBSTITUTE|EASYACCESS|EntityBasedCapacityDashboard/
const health =
  /EXAM|HEALTH|CAPACITY_MEDICAL|SENSITIVE|PRESCRIPTION|VACCIN|IMMUNI|INTERVENTION|DISEASE|PSYCHO|STOCK_ITEM|APPOINTMENT|ACTIVITY_?PERMISSION|CHRONIC|PREGNANT|NURSING|ALLERGIC|HANDICAPPED/
const pharmaceutical = /ADVERSE|DRUG|LITERATURESCAN|CRAWL|KEYWORDSCAN/
/**
 * The lookaheads keep some ids out of the administrative ones: `USER_UPDATE_SELF` doesn't match,
 * so professionals have it, while `USER_DELETE_CREATEDBY_SELF` does.
 */
const administration =
  /^(USER_(?!SAVED|UPDATE_SELF)|MANAGING_ENTITY|EVENT_LOG|UI_(HIERARCHY|USER|LIST_PAYMENTS)|ORGANIZATIONAL_UNIT|COMPANY_(CREATE|DELETE)|OTHERUSER|AUTHORIZATION_DELEGATION|INTEGRATION|CONTRACT_|JOB_(?!STAT)|INDENTURE|INCIDENT_INVESTIGATIONSTATE)/
/** A professional has to ask for approval where these belong to somebody else. */
const needsApproval = /^(ZONE_(MODIFY|DELETE)|TAG_DELETE)_CREATEDBY_ALL$/
const tenantStatistic = /_STAT_.*_TENANT$/

/**
 * Module rights pass before any pattern is tried, so `pattern` can't take a module away. For the
 * rest a single match refuses: `ZONE_DELETE_CREATEDBY_ALL` falls to `needsApproval`, while
 * `ZONE_DELETE_CREATEDBY_SELF` matches none of the shared patterns. A right new to the catalogue
 * is therefore given unless a pattern names it.
 */
const professional = (pattern: RegExp) => (id: string) =>
  id.startsWith('MODULE_') ||
  !(
    pattern.test(id) ||
    administration.test(id) ||
    needsApproval.test(id) ||
    substitutes.test(id) ||
    pharmaceutical.test(id) ||
    tenantStatistic.test(id)
  )

const selfService = matching(
  /^(MODULE_(?!HEALTH|IBYS|PHARMA)|NCR_(CREATE|READ|LIST|MODIFY_CREATEDBY_SELF)|SUGGESTION_(CREATE|READ|LIST|MODIFY_CREATEDBY_SELF)|NEARMISS_(CREATE|READ)|PREVENTIVE_(LIST|READ)|ACTION_ITEM_READ|VELSHARE|UI_GENERAL_CREATE|UI_EASYACCESS_MENU(_WORKER)?$|LMS_(COURSE|ENROLLMENT)_(READ|LIST)|VIDEO_EVENT_(CREATE|READ|LIST|MODIFY_CREATEDBY_SELF)|ZONE_(LIST|READ)|DEPARTMENT_(LIST|READ)|LOCATION_(LIST|READ)|USER_UPDATE_SELF)/,
)

/**
 * MANAGER passes a pattern that matches no right, so just the shared exclusions apply, and the
 * tenant statistics among them are then added back. DOCTOR loses the making, changing and deleting
 * of checklist specifications, HEALTH_SUPPORT whatever starts with `CHECKLIST`, modules aside.
 */
export const roles: Role[] = [
  { _id: 'ADMIN', name: 'Yönetici (Admin)', gives: (id) => !substitutes.test(id) },
  { _id: 'COORDINATOR', name: 'Koordinatör', gives: (id) => !substitutes.test(id) },
  { _id: 'MANAGER', name: 'Yönetici', gives: (id) => professional(/^$/)(id) || tenantStatistic.test(id) },
  { _id: 'SAFETY_SPECIALIST', name: 'İş Güvenliği Uzmanı', gives: professional(health) },
  { _id: 'TECHNICIAN', name: 'İSG Teknikeri', gives: professional(health) },
  {
    _id: 'DOCTOR',
    name: 'İşyeri Hekimi',
    gives: professional(
      /^(RISK_|WORK_STOP|MACHINERY|EQUIPMENT|SUBCONTRACTOR|CHECKLIST_SPEC_(CREATE|MODIFY|DELETE))|CAPACITY_SAFETY/,
    ),
  },
  {
    _id: 'HEALTH_SUPPORT',
    name: 'Diğer Sağlık Personeli',
    gives: professional(
      /^(RISK_|WORK_STOP|MACHINERY|EQUIPMENT|SUBCONTRACTOR|CHECKLIST|PRESCRIPTION)|_COMPLETE$/,
    ),
  },
  {
    _id: 'METRIC_MANAGER',
    name: 'Gösterge Yöneticisi',
    gives: matching(/^METRIC|^MODULE_METRIC|_METRICS?GRAPHS/),
  },
  {
    _id: 'SUBCONTRACTING_MANAGER',
    name: 'Alt İşveren Yöneticisi',
    gives: matching(/^(MODULE_)?SUBCONTRACTOR/),
  },
  {
    _id: 'SECURITY',
    name: 'Güvenlik Görevlisi',
    gives: matching(
      /^(MODULE_(SECURITY_QR|SUBCONTRACTOR|EMPLOYEE$)|SUBCONTRACTOR.*_(LIST|READ)$|EMPLOYEE_READ)/,
    ),
  },
  {
    _id: 'SUBCONTRACTOR_REPRESENTATIVE',
    name: 'Alt İşveren Temsilcisi',
    gives: matching(
      /^(MODULE_(SUBCONTRACTOR|INCENTIVE)|SUBCONTRACTOR_(?!CREATE|STAT|DOCUMENT_APPROVE|JOB_TRAINING).*(?<!_ALL)$|INCENTIVE_(LIST|READ)|UI_GENERAL_(CREATE|MODIFY))/,
    ),
  },
  { _id: 'VELSHARE_USER', name: 'Çalışan Portalı Kullanıcısı', gives: selfService },
  { _id: 'NCR_CREATION_ROLE', name: 'Uygunsuzluk Bildirimi', gives: selfService },
  {
    _id: 'LIMITED_USER',
    name: 'Kısıtlı Kullanıcı',
    gives: matching(/^MODULE_|^(?!EMPLOYEE_HEALTH|SENSITIVE).*_(READ|LIST)$/),
  },
  {
    _id: 'DEFAULT_USER',
    name: 'Standart Kullanıcı (tesis açabilir)',
    gives: matching(/^(COMPANY_CREATE|USER_UPDATE_SELF)$/),
  },
  { _id: 'DEFAULT_USER_MANAGED_MANENT', name: 'Standart Kullanıcı', gives: matching(/^USER_UPDATE_SELF$/) },
  { _id: 'VELSIGN_ONLY', name: 'Elle Reçete', gives: matching(/^PRESCRIPTION/) },
]

/** Runs the service itself. No tenant can give it, so it is not among the `roles`. */
export const operatorRole: Role = {
  _id: 'SYSTEM_ADMIN',
  name: 'Hizmet İşletmecisi',
  gives: matching(/^(UI_GENERAL_|OTHERUSER_RELATED_DATA_|USER_UPDATE_SELF$)/),
}

/** Opens and makes records, but sees no list: whatever a page shows beside its own record is refused. */
export const recordsOnlyRole: Role = {
  _id: 'RECORDS_ONLY',
  name: 'Records without lists',
  gives: matching(/^MODULE_|_(CREATE|READ)$|^(EMPLOYEE_MODIFY_CREATEDBY|USER_UPDATE)_SELF$/),
}

/**
 * Looks one step far: a right is also held when the role's own pattern gives one of the rights
 * listed under it in `includedRights`. Rights gained that way don't bring further ones.
 */
const includes = ({ gives }: Role, id: string) => gives(id) || !!includedRights[id]?.some(gives)

/**
 * Holds the two roles outside `roles` as well; without them their ids would resolve to no rights.
 */
const granted = new Map(
  [...roles, operatorRole, recordsOnlyRole].map((role) => [
    role._id,
    new Set(rightIds.filter((id) => includes(role, id))),
  ]),
)

/** Every right, with whether one of the roles gives it. */
export const permissionsOf = (roleIds: string[]): Record<string, boolean> =>
  Object.fromEntries(rightIds.map((id) => [id, roleIds.some((role) => granted.get(role)?.has(id))]))

/**
 * An unknown role id gives nothing, and an empty list of roles means false.
 */
export const holdsRight = (roleIds: string[], rightId: string): boolean =>
  roleIds.some((role) => granted.get(role)?.has(rightId))

/**
 * The role alone isn't enough: a user who belongs to a tenant is no operator even with this role
 * id.
 */
export const isOperator = (user: { ownerIds: string[]; managingRoles: string[] }): boolean =>
  !user.ownerIds.length && user.managingRoles.includes(operatorRole._id)
