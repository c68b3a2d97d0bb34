/** Display names of the managing roles. */
export const managingRoleNames: Readonly<Record<string, string>> = {
  PHARMACOVIGILANTEE: 'Farmakovijilans Uzmanı',
  PHARMACOLOGIST: 'Farmakolog',
  PHARMA_SALES: 'Satış Temsilcisi',
  DOCTOR: 'İşyeri Hekimi',
  TECHNICIAN: 'İSG Teknikeri',
  SAFETY_SPECIALIST: 'İş Güvenliği Uzmanı',
  MANAGER: 'Yönetici',
  COORDINATOR: 'Koordinatör',
  SALES: 'Satış',
}

export interface StorableList {
  name: string
  /** The list becomes a map by this field. */
  key?: string
  /** Never kept on the device. */
  nostore?: boolean
}

/** Reference lists that the main page loads at start. */
export const storableLists: readonly StorableList[] = [
  { name: 'provinces', key: '_id' },
  { name: 'employeeprops', key: '_id' },
  { name: 'stdgroupspecs' },
  { name: 'occupationcodes', key: '_id' },
]

/** Name caches that the main page refreshes at start. */
export const cachedNameLists = [
  'ManagingEntity',
  'ManagingUser',
  'ProcessDefinition',
  'MedicalDiagnosis',
] as const

/** Why a state refuses to open. */
export const rejectionReasons = {
  /** The page needs a record, and the user has to choose which. */
  ENTITY_NOT_SPECIFIED: 'EntityNotSpecified',
} as const
