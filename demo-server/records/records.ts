/*
 * Stands between one user and the store, so that reads and writes are limited to what that user
 * may see and change. Reads from the store pass through `sees`, which weighs tenant, class,
 * contractor firm and company in that order. Changes first check a right against the record as
 * stored; `save` then checks the companies and the visibility of the new version before putting
 * it. The functions of `areas` run after a create, update or remove is written, so they find the
 * store already changed. The set of companies is worked out once per instance and shared by later
 * calls.
 */
import type { EntityQuery } from '../../src/offline/queryMatcher.ts'
import { entityRegistry } from '../../src/catalog/recordTypes/entityRegistry.ts'
import { areas } from '../areas.ts'
import type { Services, Reference, User } from '../context.ts'
import { companyIdsOf, selectRecords } from './query.ts'
import { demandKnownWords } from './queryWords.ts'
import { newRecordId } from './recordIds.ts'
import { recordTypes, uniqueNameOf, type Operation, type RecordType } from './recordTypes.ts'
import { forbidden, notFound, Refusal } from '../refusal.ts'
import { isDelegated } from '../access/delegations.ts'
import { holdsRight } from '../access/roles.ts'
import type { StoredRecord } from './store.ts'

/** The answer to a delete: done, or why not and who may allow it. */
export interface DeleteResult {
  removed: boolean
  resolution?: 'Forbidden' | 'ApprovalNeeded'
  approversWithOr?: Reference[]
}

type Fields = Record<string, unknown>

/**
 * Undefined for a record without a creator, which equals no user's id, so such a record counts as
 * someone else's.
 */
const creatorOf = (record: StoredRecord) => (record.createdByRef as Reference | undefined)?._id
const seesAllCompanies = ['ADMIN', 'COORDINATOR', 'MANAGER']

export const referenceTo = (user: User): Reference => ({
  type: user._class === '.ManagingUser' ? 'MANAGING_USER' : user._class,
  _id: user._id,
  name: user.name,
})

export function typeOf(path: string): RecordType {
  const type = recordTypes.get(path)
  if (!type) throw notFound()
  return type
}

/**
 * A path without a class name, or a class that the registry lacks, counts as not about firms.
 */
const isAboutFirms = (className = '') =>
  !!entityRegistry.get(className)?.interfaces.includes('SubcontractorRelatedEntity')

/** Where the store keeps a type's records. */
const placeOf = (path: string) => recordTypes.get(path)?.keptIn ?? path

/** The records as one signed-in user sees and changes them: those of the user's tenants and companies. */
export class Records {
  /**
   * Filled by the first `companyIds` call that needs it and not renewed, so jobs or companies
   * assigned later don't show in this instance.
   */
  private assigned?: Set<unknown>

  constructor(
    private readonly services: Services,
    readonly user: User,
  ) {}

  holds(rightId: string): boolean {
    return holdsRight(this.user.managingRoles, rightId)
  }

  /**
   * An operation for which the type names no right is open to everyone who gets this far.
   */
  demand(rightId: string | undefined): void {
    if (rightId && !this.holds(rightId)) throw forbidden()
  }

  /**
   * One shared tenant is enough: owners A and B match a user of B. Users always own their own
   * record, whatever tenants it names.
   */
  owns(record: StoredRecord): boolean {
    if (record._id === this.user._id) return true
    const owner = record.ownerIds ?? record.ownerId
    const { ownerIds } = this.user
    return Array.isArray(owner) ? owner.some((id) => ownerIds.includes(id)) : ownerIds.includes(String(owner))
  }

  /** Companies that the user works for or has created; those who lead a tenant work for all. */
  companyIds(): Set<unknown> | undefined {
    const { managingRoles, employeeRef, companyRefs, _id } = this.user
    // Undefined means no limit at all, unlike an empty set, which leaves just records without a
    // company and those of the user's own tenant.
    if (managingRoles.some((role) => seesAllCompanies.includes(role))) return undefined
    if (!this.assigned) {
      const jobs = this.services.store.all('job').filter((job) => {
        const assignments = (job.jobAssignments ?? []) as { userRef?: Reference }[]
        return this.owns(job) && assignments.some(({ userRef }) => userRef?._id === _id)
      })
      const ofFirm = this.services.store
        .all('subcontractor-job')
        .filter(({ subcontractorRef }) => this.represents(subcontractorRef as Reference))
      const employee = this.services.store.get('employee', (employeeRef as Reference | undefined)?._id ?? '')
      const created = this.services.store
        .all('company')
        .filter(({ createdByRef }) => (createdByRef as Reference | undefined)?._id === _id)
      this.assigned = new Set([
        ...created.map((company) => company._id),
        ...jobs.flatMap((job) => [(job.jobOwningEntity as Reference)._id, ...companyIdsOf(job)]),
        ...ofFirm.flatMap(companyIdsOf),
        ...(employee ? companyIdsOf(employee) : []),
        ...((companyRefs ?? []) as Reference[]).map((company) => company._id),
      ])
    }
    return this.assigned
  }

  /** Whether the user signs in for this firm. */
  private represents(firm?: { _id: string }): boolean {
    const firms = (this.user.relatedContractorRefs ?? []) as Reference[]
    return firms.some(({ _id }) => _id === firm?._id)
  }

  /**
   * Each test can only refuse until the company check at the end. The class test matters where
   * several types share one collection through `keptIn`: without it, a record of one type would
   * turn up under the path of another.
   */
  private sees(path: string, record: StoredRecord): boolean {
    if (!this.owns(record)) return false
    const { keptIn, className } = recordTypes.get(path) ?? {}
    if (keptIn && record._class !== className) return false
    // For a user who signs in for a firm, the firm alone decides on these types, so the return
    // comes before the company check.
    if (this.user.relatedContractorRefs && (path === 'subcontractor' || isAboutFirms(className)))
      return this.represents(path === 'subcontractor' ? record : (record.subcontractorRef as Reference))
    const allowed = this.companyIds()
    if (!allowed) return true
    const companies = path === 'company' ? [record._id] : companyIdsOf(record)
    // Records that name no company are open to the whole tenant. Otherwise one match is enough: a
    // record about companies A and B is seen by someone who works for B only.
    return !companies.length || companies.some((id) => allowed.has(id) || this.isOwnTenant(id))
  }

  all<Kind extends StoredRecord>(path: string): Kind[] {
    // A type may gather its records itself; what it returns is passed on without `sees`. An empty
    // list counts as an answer too, and only undefined or null leads on to the store.
    const gathered = recordTypes.get(path)?.gather?.(this)
    if (gathered) return gathered as Kind[]
    return this.services.store.all<Kind>(placeOf(path)).filter((record) => this.sees(path, record))
  }

  find<Kind extends StoredRecord>(path: string, id: string): Kind | undefined {
    const record = this.services.store.get<Kind>(placeOf(path), id)
    return record && this.sees(path, record) ? record : undefined
  }

  /**
   * A hidden record and a missing one end in the same refusal, so the answer doesn't reveal that
   * an id exists.
   */
  get<Kind extends StoredRecord>(path: string, id: string): Kind {
    const record = this.find<Kind>(path, id)
    if (!record) throw notFound()
    return record
  }

  /** The records that a query chooses, of the companies that a company query chooses. */
  query<Kind extends StoredRecord>(
    path: string,
    query: EntityQuery = {},
    companyQuery?: EntityQuery,
  ): Kind[] {
    demandKnownWords(path, query)
    const isHidden = areas.hidden(path)
    // Hidden records go before the selection, so nothing that `selectRecords` does can count or
    // return them.
    const all = isHidden ? this.all<Kind>(path).filter((one) => !isHidden(one, query)) : this.all<Kind>(path)
    const filters = areas.filters(path, this)
    const found = selectRecords(all, query, filters)
    if (!companyQuery || !Object.keys(companyQuery).length) return found
    // The inner call passes no company query, so the recursion ends after one level.
    const companies = new Set(this.query('company', companyQuery).map((company) => company._id))
    // Some types say themselves which companies a record is about.
    const { companyIds: isAbout } = filters
    const ids = [...companies]
    if (isAbout) return found.filter((record) => isAbout(ids, record))
    // A record without companies passes `sees` but not this filter, because `some` finds nothing
    // in an empty list.
    return found.filter((record) => companyIdsOf(record).some((id) => companies.has(String(id))))
  }

  /** Several changes of which either all happen or none. */
  together<Result>(change: () => Result): Result {
    // `change` has to do its writes before it returns: the store stops recording how to undo them
    // at that moment, so writes after an `await` would not be taken back.
    return this.services.store.together(change)
  }

  /**
   * Fields sent by the caller win over the area's defaults, but the creator is set last and can't
   * be chosen. A usable `_id` from the caller is kept, which is how a repeated write finds its
   * first copy.
   */
  create(path: string, fields: Fields): StoredRecord {
    const type = typeOf(path)
    this.demand(type.rights.create)
    const _id = typeof fields._id === 'string' && fields._id ? fields._id : newRecordId()
    const known = this.services.store.get(placeOf(path), _id)
    if (known) {
      // A write that was queued on a device may arrive twice.
      const isChange = creatorOf(known) === this.user._id || areas.isChangedByPost(path)
      if (this.sees(path, known) && isChange) return this.update(path, fields)
      throw new Refusal(409, 'ALREADY_EXISTS')
    }
    const record: StoredRecord = {
      _class: type.className,
      ...areas.defaults(path, fields, this),
      ...fields,
      _id,
      ownerId: fields.ownerId ?? this.ownerFor(fields),
      creationDate: fields.creationDate ?? Date.now(),
      createdByRef: referenceTo(this.user),
    }
    // Comes after the check for a repeated write, so sending the same record twice uses up one
    // number only.
    if (type.numbered && !record.uniqueName) record.uniqueName = this.newUniqueName(path)
    areas.afterCreate(path, this.save(path, record), this, this.services)
    // Read again, since `afterCreate` may have put a newer version than the one saved above.
    return this.services.store.get(placeOf(path), _id)!
  }

  /**
   * Replaces the record rather than merging into it: a field that the caller leaves out is gone,
   * except for the few filled from `known` here. The creator stays whatever is sent.
   */
  update(path: string, fields: Fields): StoredRecord {
    const known = this.get(path, String(fields._id))
    // Judged by the stored record, so the sent fields can't turn someone else's record into an own
    // one.
    this.demandChange(path, known, 'modify')
    const { ownerId, creationDate, createdByRef, uniqueName } = known
    const now = this.save(path, {
      ...fields,
      _id: known._id,
      ownerId: fields.ownerId ?? ownerId,
      uniqueName: fields.uniqueName ?? uniqueName,
      creationDate: fields.creationDate ?? creationDate,
      createdByRef,
    })
    areas.afterUpdate(path, now, known, this, this.services)
    return this.services.store.get(placeOf(path), known._id)!
  }

  /** Archives the record and goes on with a copy that bears the next revision number. */
  revise(path: string, fields: Fields): StoredRecord {
    const known = this.get(path, String(fields._id))
    this.demandChange(path, known, 'modify')
    // The copy is saved before the old record is archived, so a refusal here leaves the old one
    // current. Revising A, which has no number, gives B with number 2; revising B gives number 3,
    // and both point to A as their original.
    const revision = this.save(path, {
      ...fields,
      _id: newRecordId(),
      ownerId: known.ownerId,
      uniqueName: fields.uniqueName ?? known.uniqueName,
      creationDate: Date.now(),
      createdByRef: referenceTo(this.user),
      originalEntityId: known.originalEntityId ?? known._id,
      revisionNumber: Math.max(...this.revisionsOf(path, known).map(revisionNumberOf)) + 1,
      archived: false,
      archivementInfo: undefined,
    })
    this.save(path, { ...known, archived: true, archivementInfo: { reason: 'revision' } })
    return revision
  }

  /** Makes a superseded revision the current one again; what came after it goes. */
  rollBack(path: string, id: string): StoredRecord {
    const known = this.get(path, id)
    this.demandChange(path, known, 'modify')
    for (const later of this.revisionsOf(path, known)) {
      if (revisionNumberOf(later) > revisionNumberOf(known)) this.services.store.remove(path, later._id)
    }
    // Works on a copy without the archive note. Changing the stored object itself would leave the
    // store's cached JSON text out of date.
    const { archivementInfo: _superseded, ...record } = known
    return this.save(path, { ...record, archived: false })
  }

  /**
   * Missing rights are told in the result instead of thrown, so that the caller can name the
   * approvers; an unknown id still throws. The right to delete own records is needed for other
   * people's records too.
   */
  remove(path: string, id: string): DeleteResult {
    const known = this.get(path, id)
    const { deleteOwn, deleteOthers } = typeOf(path).rights
    if (deleteOwn && !this.holds(deleteOwn)) return { removed: false, resolution: 'Forbidden' }
    const isOwn = creatorOf(known) === this.user._id || this.isDelegated('DELETE', path, known)
    if (!isOwn && deleteOthers && !this.holds(deleteOthers)) {
      return { removed: false, resolution: 'ApprovalNeeded', approversWithOr: this.approvers(deleteOthers) }
    }
    this.services.store.remove(placeOf(path), id)
    // Gets the record as it was, because the store no longer has it.
    areas.afterRemove(path, known, this.services)
    return { removed: true }
  }

  newUniqueName(path: string): string {
    const year = new Date().getFullYear()
    // The year is part of the sequence's name, so counting starts at 1 again each year, separately
    // for each path and first tenant.
    return uniqueNameOf(path, year, this.services.store.next(`${this.user.ownerIds[0]} ${path} ${year}`))
  }

  isDelegated(action: 'MODIFY' | 'DELETE', path: string, record: StoredRecord): boolean {
    return isDelegated(this.services.store, this.user, action, path, record)
  }

  /**
   * Picks one right by joining change and ownership, such as `modifyOwn` or `deleteOthers`. What
   * an area treats as own counts for modifying only, not for deleting.
   */
  demandChange(path: string, record: StoredRecord, change: 'modify' | 'delete'): void {
    const own =
      creatorOf(record) === this.user._id ||
      record._id === this.user._id ||
      (change === 'modify' && areas.treatsAsOwn(path, record, this)) ||
      this.isDelegated(change === 'modify' ? 'MODIFY' : 'DELETE', path, record)
    const operation: Operation = `${change}${own ? 'Own' : 'Others'}`
    this.demand(typeOf(path).rights[operation])
  }

  private save(path: string, record: StoredRecord): StoredRecord {
    // Every company named must belong to the user's tenants, even though a single one suffices for
    // seeing the record.
    if (!companyIdsOf(record).every((id) => this.ownCompany(id) || this.isOwnTenant(id)))
      throw new Refusal(400, 'COMPANY_NOT_FOUND')
    // A company being created can't be among those the user works for yet, so `sees` could refuse
    // it; owning it is enough.
    const allowed = path === 'company' ? this.owns(record) : this.sees(path, record)
    if (!allowed) throw forbidden()
    return this.services.store.put(placeOf(path), record)
  }

  /** A tenant stands in the place of the company on its own documents, such as its logo. */
  private isOwnTenant(id: unknown): boolean {
    return this.user.ownerIds.includes(String(id))
  }

  /** A company of the user's tenants, whoever serves it. */
  private ownCompany(id: unknown): StoredRecord | undefined {
    const company = this.services.store.get('company', String(id))
    return company && this.owns(company) ? company : undefined
  }

  private ownerFor(fields: Fields): unknown {
    // The first company decides the tenant; without a known one, the user's first tenant takes the
    // record.
    const [companyId] = companyIdsOf(fields as StoredRecord)
    return this.ownCompany(companyId)?.ownerId ?? this.user.ownerIds[0]
  }

  private revisionsOf(path: string, { _id, originalEntityId }: StoredRecord): StoredRecord[] {
    return this.query(path, { withOriginalId: originalEntityId ?? _id, includeArchiveds: true })
  }

  private approvers(rightId: string): Reference[] {
    return this.services.store
      .all<User>('user')
      .filter((user) => this.owns(user) && user.account.active && holdsRight(user.managingRoles, rightId))
      .map(referenceTo)
  }
}

/**
 * A record that was never revised has no number and counts as 1.
 */
const revisionNumberOf = (record: StoredRecord) => Number(record.revisionNumber ?? 1)
