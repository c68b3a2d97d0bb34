import { mergeRecord } from '@/core/records/mergeRecord'
import { createReference } from '@/core/records/references'
import { get, post } from '@/core/records/requests'
import { entityService, openRecordDialog, page, t, type TulanRecord, useRead } from '@/framework/recordScreen'
import { demandMerged, readNewest } from '@/framework/records/lifeCycle/newest'
import type { Read } from '@/core/read/useRead'
import type { Drug } from '../drug/drug'
import { newAdverseReactionOf } from '../reaction/newReaction'
import { adverseReactionClass } from '../reaction/reaction'
import { type Finding, type FindingDecision, literatureScanClass, type LiteratureScan } from './scan'

const address = 'pharma/literature-scan'

/** What a reviewer does with the findings of a scan. Every promise rejects when the server did not take it. */
export function useScanReview(scan: LiteratureScan, drug: Read<Drug>) {
  /** The reactions that were recorded from this scan. */
  const reactions = useRead(
    () => page.user!.hasPermission('ADVERSE_LIST') && scan._id,
    (id) => entityService.queryList('pharma/adverse-reaction', { stemmingEntityRefIds: [id] }),
  )

  /** Lays what was changed over the finding as the server has it now: others decide about it too. */
  async function saveFinding(finding: Finding, changed: Finding): Promise<void> {
    const scanNow = await readNewest<LiteratureScan>(address, scan)
    const newest = scanNow?.keywordScanResultItems?.find(({ _id }) => _id === finding._id) ?? finding
    const merged = await demandMerged(
      mergeRecord(finding, changed, newest, { whole: ['revisionInfo', 'highlightedContent'] }),
    )
    await post([`${address}/update-scan-item`, scan._id], { data: merged })
    Object.assign(finding, merged)
  }

  /** Stored reactions that their finding does not name yet: a second try only adds them to it. */
  const unnamed = new Map<string, TulanRecord>()

  async function recordReaction(finding: Finding, about: Drug): Promise<TulanRecord | undefined> {
    const defaults = {
      ...newAdverseReactionOf(about),
      assigneeRef: page.user!.createRef(),
      source: 'LITERATURE',
      submitter: { submitterType: 'LITERATURE' },
      stemmingEntityRefs: [createReference(scan, literatureScanClass)],
    }
    const title = t('LITERATURE_SCAN.NEW_REACTION')
    const saved = await openRecordDialog(adverseReactionClass, defaults, { title })
    if (!saved) return
    unnamed.set(finding._id, saved)
    reactions.data = [...(reactions.data ?? []), saved]
    return saved
  }

  return {
    reactions,
    saveFinding,

    async decide(finding: Finding, decision: FindingDecision): Promise<void> {
      finding.revisionInfo = await post<FindingDecision>(
        [`${address}/update-resultitem-revision`, scan._id, finding._id],
        { data: decision },
      )
    },

    async decideAll(approved: boolean): Promise<void> {
      const data = { approved, denied: !approved }
      Object.assign(
        scan,
        await post<LiteratureScan>([`${address}/update-all-resultitems`, scan._id], { data }),
      )
    },

    /** The article was there before the drug was watched, so it is no finding. */
    async markAsInitial(finding: Finding): Promise<void> {
      const id = finding.elasticSearchResult.id
      try {
        await get(['crawl-result/action/reset/mark-result-as-initial', id], { cacheable: false })
      } finally {
        const now = await entityService.findById<LiteratureScan>(address, scan._id)
        if (now) Object.assign(scan, now)
      }
    },

    /** Opens the form of a reaction and keeps with the finding what was saved. */
    async createReaction(finding: Finding): Promise<void> {
      if (!drug.data) await drug.reload()
      if (!drug.data) return
      const saved = unnamed.get(finding._id) ?? (await recordReaction(finding, drug.data))
      if (!saved) return
      const known = finding.relatedAdverseReactionRefs ?? []
      const relatedAdverseReactionRefs = [...known, createReference(saved, 'ADVERSEREACTION')]
      await saveFinding(finding, { ...finding, relatedAdverseReactionRefs })
      unnamed.delete(finding._id)
    },
  }
}

export type ScanReview = ReturnType<typeof useScanReview>
