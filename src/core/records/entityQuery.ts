/** Ids of records; one that isn't stored yet has none. */
type Ids = (string | undefined)[]

type ListDate =
  | 'actualVaccinationDate'
  | 'beginAndEndDate'
  | 'certificationDate'
  | 'date'
  | 'findingDate'
  | 'givenAt'
  | 'jobStartDate'
  | 'reportingDate'
  | 'startDate'
  | 'startedAt'
  | 'trainingDate'
  | 'untilDate'
  | 'validOnDate'

/** Dates that a list can be narrowed by. */
export type QueryDate = 'creationDate' | 'dueDate' | ListDate

/** The first and the last moment, as `findingDateFrom` and `findingDateTo`. */
type DateWords = { [Word in `${ListDate}${'From' | 'To'}`]?: number | string }

/** What every query may say, whichever records it is about. */
interface CommonWords {
  ids?: string[]
  classes?: string[]
  companyIds?: string[]
  /** Tenants. */
  ownerIds?: Ids
  createdByActorIds?: string[]
  creationDateFrom?: number
  creationDateTo?: number
  dueDateStartDate?: number | string
  dueDateEndDate?: number | string
  /** The records that others were made from. */
  stemmingEntityRefIds?: Ids
  tagsIdsIn?: Ids
  /** All revisions of a record, by the id of the first one. */
  withOriginalId?: string
  includeArchiveds?: boolean
  onlyArchiveds?: boolean
  includeTemporaries?: boolean

  /** The answer's records have these fields only. */
  fields?: string[]
  excludedFields?: string[]
  sort?: { field: string; inverse?: boolean }
  /** -1 for all. */
  pageSize?: number
  currentPage?: number
  notPaged?: boolean
  /** Names of the only charts that the report should have. */
  reportsToFilter?: string[]
}

interface PlaceWords {
  departmentIds?: string[]
  locationIds?: Ids
  zoneIds?: Ids
  hierarchyGroupIds?: string[]
  /** With the ids of places: also those below them. */
  includeAllChildren?: boolean
  /** Whose jobs they are. */
  jobOwningEntityIds?: Ids
}

/** For queries about companies. */
interface CompanyWords {
  orgUnitIds?: Ids
  companyContainerIds?: string[]
  provinceIds?: string[]
}

interface PeopleWords {
  nameLike?: string
  /** With `nameLike`: the whole name. */
  exactName?: boolean
  uniqueNames?: string[]
  employeeIds?: Ids
  employeeGroupIds?: Ids
  /** Teams that the law asks for, such as "ISG". */
  groupIds?: Ids
  /** Groups about these employees. */
  employeeQuery?: { companyIds?: string[] }
  chronicDiseased?: boolean
  roles?: string[]
  relatedEmployeeIds?: Ids
  includeEmployeeUsers?: boolean
  includeLimitedUsers?: boolean
  onlyLimitedUsers?: boolean
  limitedUserCompanyId?: string
  /** Of delegations: those in force. */
  unexpiredOnly?: boolean
}

interface HealthWords {
  dutyIds?: string[]
  onlyValid?: boolean
  doesNotHaveStemmingEntityType?: string
  relatedAbstractExaminationIds?: Ids
  examIds?: Ids
  /** Examinations that were never held, but stand for others' findings. */
  includeDummies?: boolean
  readmittanceDone?: boolean
  testCodes?: string[]
  completionDateFrom?: number
  diagnosisIds?: string[]
  vaccinated?: boolean
  vaccinationIds?: Ids
  immunizationIds?: Ids
  currentlyActive?: boolean
  /** What became of the report to the ministry. */
  ministerySendStates?: string[]
  onlyIbysRelatedEntities?: boolean
  stateIn?: string[]
  /** Transactions with the ministry about these records. */
  entityIds?: Ids
}

interface SafetyWords {
  supervisedByUserId?: string
  relatedIncidentRefIds?: Ids
  /** Sick leaves after an incident. */
  incidentReport?: boolean
  relatedEvidenceOwnerIds?: Ids
  relatedExpenditureOwningIds?: Ids
  rootCauseOwnerEntityIds?: Ids
  rootCauseCategoryIds?: Ids
  rootCauseCategoryListIds?: Ids
  leafIdsIn?: Ids
  riskResolverIds?: Ids
  currentControlMeasureIds?: Ids
  operationIdsIn?: Ids
  machineryTypeIds?: string[]
  /** Of filled forms. */
  includedTemplateIds?: string[]
  includedTemplateSubIds?: Ids
  excludeData?: boolean
  templateRiskDataScope?: 'FilledForm' | 'RiskManagement'
  riskScoringMethodClass?: string
  reconstructTemplateBasedOnFormId?: string
  inspectedEntityIds?: Ids
  inspectionIds?: Ids
  completed?: boolean
  /** Leaves out checklists that are for other kinds of records. */
  excludeNotApplicableToClass?: string
}

interface TaskWords {
  assigneeIds?: Ids
  responsibleEmployeeId?: string
  /** Steps of an action, tests of a panel. */
  parentIds?: Ids
  includeAwaitingTaskCompletion?: boolean
  /** "Open", "Completed", or which of the open ones. */
  filter?: string
  includedTaskStates?: string[]
  excludedTaskStates?: string[]
  includedApprovalStates?: string[]
  contextEntityIds?: Ids
  historyOwnerIds?: Ids
  agendaItemStates?: string[]
  agendaRefIds?: Ids
  relatedMeetingIds?: Ids
  relatedMeetingRefIdsNotIn?: Ids
}

interface TrainingWords {
  supervisorId?: string
  includedRequiredSpecIds?: Ids
  relatedQuizSpecIds?: Ids
  relatedActorIds?: Ids
  sessionIds?: Ids
  videoIds?: Ids
  lmsCourseIds?: Ids
  enrollmentIds?: Ids
  /** Courses that authors try out. */
  authoringPreview?: boolean
}

interface SubcontractorWords {
  subcontractorId?: string
  subcontractorIds?: Ids
  onlySubcontractorUsers?: boolean
  onlySubcontractorRelated?: boolean
  excludeSubcontractorRelated?: boolean
  excludedProhibitionStates?: string[]
  relatedMachineryIds?: Ids
  statesIn?: string[]
}

interface FigureWords {
  /** Of whatever is made to a specification: metrics, reports, checklists, equipment. */
  specIds?: Ids
  /** Address of the list that a saved comparison is about. */
  reportPathIds?: string[]
  relatedClasses?: string[]
  relatedEntityIds?: Ids
  hideRelations?: boolean
  summaryTypes?: string[]
  summaryDetailName?: string
  summaryGroupRefIds?: Ids
  searchBasedOnModuleRightsForUser?: boolean
  /** Messages that have left. */
  sent?: boolean
}

interface DocumentWords {
  resourceCategoryIds?: string[]
  mimeType?: string
  excelUploadConfigType?: string
}

interface LiteratureWords {
  drugIds?: Ids
  lltIds?: string[]
  revised?: boolean
  onlyApproved?: boolean
  keywordScanPerEntityResultRefIds?: Ids
  crawlContainerIds?: Ids
  crawlResourceId?: string
  crawlSessionId?: string
  /** Leaves the documents as they were found. */
  disableSort?: boolean
  /** The newest finding of each address. */
  onlyLast?: boolean
  httpAddress?: string
  resourceId?: string
}

/**
 * Which records a query is about, in the words that the server knows. It may ignore any other word and answer
 * with everybody's records, so a new one is added here, and in the stand-in server.
 */
export interface EntityQuery
  extends
    CommonWords,
    DateWords,
    PlaceWords,
    CompanyWords,
    PeopleWords,
    HealthWords,
    SafetyWords,
    TaskWords,
    TrainingWords,
    SubcontractorWords,
    FigureWords,
    DocumentWords,
    LiteratureWords {
  /** Only a `ReportQuery` has these two. */
  entityQuery?: undefined
  companyQuery?: undefined
}

/** A query whose words are known at run time only, such as those of a chart or of a chosen date. */
export const queryOf = (words: object): EntityQuery => words
