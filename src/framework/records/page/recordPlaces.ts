import type { DetailRecord, EntityDetail } from '../entityDetail'

/** What record pages get from other modules without asking for it. */
export type StandardSection = 'tags' | 'approvalRequests'

export interface RecordPlaceProps {
  screen: EntityDetail<DetailRecord>
  record: DetailRecord
  /** What the screen leaves out, or places itself. */
  without?: readonly StandardSection[]
}

// Every record screen has these places, also in a dialog and as a part; a section's `when` picks its hosts.
declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /**
     * Buttons for what can be made of a record: among the steps that follow its creation, and later beside its
     * related records.
     */
    'record.nextSteps': RecordPlaceProps
    /** Buttons in the header, before the screen's own. */
    'record.actions': RecordPlaceProps
    /** Above the fields. */
    'record.notices': RecordPlaceProps
    /** Below the screen's own fields. */
    'record.fields': RecordPlaceProps
    /** Below the screen's related records and lists, above history and documents. */
    'record.lists': RecordPlaceProps
  }
}
