import { companyService } from '@/core/companies/companyService'
import { deviceDetectorService } from '@/core/deviceDetector'
import { offline } from '@/core/http/hooks'
import { newRecordId } from '@/core/recordId'
import type { EntityDetail, EntityDetailOptions } from '@/framework/records/entityDetail'
import {
  attempt,
  entityService,
  type EntityReference,
  myalert,
  page,
  t,
  useEntityDetail,
} from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import ncrModule from './module'
import { type Ncr, ncrClass, ncrReference, ncrToSave, normalizeNcr } from './ncr'

interface NcrScreenOptions extends EntityDetailOptions<Ncr> {
  /** Whether the coming save is an approval too. */
  approves?(): boolean
  /** The corrective action that was saved with the finding. */
  actionRef?(): EntityReference | undefined
}

function startNcr(ncr: Ncr): void {
  ncr._id ??= newRecordId()
  ncr._class ??= ncrClass
  ncr.type ??= ncrClass
  ncr.stemmingEntityRefs ??= []
  ncr.creationDate ??= clock.now()
  ncr._offlineEnabled = true
  // A finding has one company, which may be changed later.
  delete ncr.companyRefs
}

/** Nobody would be given the finding at a company without a safety service. */
async function warnWithoutSafetyService(companyId: string | undefined): Promise<void> {
  if (!companyId || offline.isOffline() || !page.user?.isModuleEnabled('SAFETY')) return
  const company = await companyService.getCompany(companyId)
  if (company.jobs && !company.hasContractScope('OCCUPATIONALSAFETY'))
    myalert('pop-error', t('SERVICE_MESSAGES.SERVER.NOT_FIND_SUITABLE_USER'))
}

/** The life cycle that the full and the short form of a finding share. */
export function useNcrScreen({ approves, actionRef, ...options }: NcrScreenOptions): EntityDetail<Ncr> {
  const isNew = !!options.props?.isNew
  const offlineEnabled = isNew || deviceDetectorService.isOfflineSupportedDevice

  const screen: EntityDetail<Ncr> = useEntityDetail<Ncr>({
    module: ncrModule,
    rights: { modify: 'NCR_MODIFY_CREATEDBY_SELF' },
    ...options,
    offlineEnabled,
    prepare(ncr) {
      if (isNew) startNcr(ncr)
      normalizeNcr(ncr).geolocation ??= {}
    },
    uploadTarget: (ncr) => ({
      entityRefs: [...(ncr.stemmingEntityRefs ?? []), ncrReference(ncr), actionRef?.() ?? []].flat(),
      _offlineEnabled: offlineEnabled,
    }),
    replace: (defaults) => ({
      performActualSave(isCreation) {
        const ncr = ncrToSave(screen.record, { approves: approves?.() })
        if (ncr._offlineEnabled) ncr.creationDate ??= clock.now()
        return entityService[isCreation ? 'create' : 'update'](screen.address, ncr)
      },
      ...options.replace?.(defaults),
    }),
  })
  if (isNew) void attempt(() => warnWithoutSafetyService(screen.record.companyRef?._id))
  return screen
}
