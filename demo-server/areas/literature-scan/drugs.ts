/*
 * Seeds the companies, jobs and drugs of the sample pharma tenant, and works out which words a
 * literature scan of a stored drug looks for. Text tables are parsed into rows, and ids are
 * derived from the row keys, so `drugRef` and `pharmaCompanyRef` can build references without
 * asking the store. The seed expands the same rows into full records. `scanKeywordsOf` stands
 * apart from the samples: it reads the current ATC settings from the store and also handles drugs
 * without a code.
 */
import type { DrugType } from '../../../src/features/literature-scan/drug/drug.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { userRef } from '../../seed/accounts.ts'
import { daysAgo, yearsAgo } from '../../seed/random.ts'
import { itemOf, named, rowsOf } from '../../seed/table.ts'
import { pharmaId } from '../../seed/tenants.ts'
import { jobContracts } from '../organisation/workLists.ts'
import { findPlace } from '../organisation/placeLists.ts'
import { atcSettings, atcTreeOf } from './atc.ts'

/** What the sample records of the pharma tenant have in common: `samples.add(path, pharma, { … })`. */
export const pharma = { ownerId: pharmaId, administrator: userRef('pharma') }

/**
 * id | Turkish name | English name. The route column of `drugRows` has to use these ids.
 */
const routes = `
  O | Oral | Oral
  TRANSDER | Transdermal | Transdermal
  INTRAVAJ | İntravajinal | Intravaginal
  INTRAVEN | İntravenal | Intravenous
  INTRANAZ | İntranazal | Intranasal
  REKTAL | Rektal | Rectal
  KULAK | Kulak | Ear
  GOZ | Göz | Eye
  INHAL | İnhalasyon | Inhalation`
const _class = '.DrugAdministrationRoute'

const companyClass = 'com.halvestor.tulan.model.company.PharmaCompany'

/**
 * key | name | province | district | address | contact. `companyFields` takes the cells apart in
 * this order.
 */
const companyRows = `
  tuvana | Tuvana İlaç Sanayi | İstanbul | Tuzla | Kimya Sanayicileri Sitesi, Organik Caddesi No: 11 | Kaan Tuvana
  narvel | Narvel Sağlık Ürünleri | Kocaeli | Gebze | Güzeller Mahallesi, Galip Erdem Caddesi No: 7 | Irmak Narvel`

/** The two pharma companies, "tuvana" and "narvel". */
export const pharmaCompanyRef = (key: string): Reference => ({
  _id: namedRecordId(`company ${key}`),
  type: 'PHARMACOMPANY',
  name: rowsOf(companyRows).find(([id]) => id === key)![1],
})

/** key | name on the package | ATC code | type | company | route | scan keywords */
const drugRows = `
  fervanol | Fervanol 500 mg Tablet | N02BE01 | GENERIC | tuvana | O | Fervanol
  fervanol-forte | Fervanol Forte 1000 mg Tablet | N02BE01 | GENERIC | tuvana | O | Fervanol Forte
  ibrelin | İbrelin 400 mg Film Tablet | M01AE01 | GENERIC | tuvana | O | İbrelin, Ibrelin
  amoksera | Amoksera 1000 mg Tablet | J01CA04 | GENERIC | tuvana | O | Amoksera
  setrivia | Setrivia 10 mg Tablet | R06AE07 | ORIGINAL | tuvana | O | Setrivia
  gastelan | Gastelan 40 mg Enterik Tablet | A02BC02 | GENERIC | tuvana | O | Gastelan
  dervasil | Dervasil 10 mg Krem | D06BA01 | ORIGINAL | tuvana | TRANSDER | Dervasil
  flexoren | Flexoren 10 mg Jel | M02AA15 | GENERIC | narvel | TRANSDER | Flexoren
  lakrisol | Lakrisol 10 ml Göz Damlası | S01XA20 | ORIGINAL | narvel | GOZ | Lakrisol
  pedirelin | Pedirelin 100 ml Şurup | M01AE01 | GENERIC | narvel | O | Pedirelin
  noraltin | Noraltin 10 mg Ampul | N02BE01 | ORIGINAL | narvel | INTRAVEN | Noraltin
  alervina | Alervina 5 ml Burun Spreyi | R06AE07 | GENERIC | narvel | INTRANAZ | Alervina`

/** The sample drugs; their ids are the same in every store. */
export const sampleDrugs = rowsOf(drugRows).map(
  ([key = '', packageName = '', atcCode = '', drugType, company = '', route = '', keywords = '']) => ({
    key,
    _id: namedRecordId(`drug ${key}`),
    name: packageName.split(/ \d/)[0]!,
    packageName,
    atcCode,
    drugType: drugType as DrugType,
    company,
    route,
    keywords,
  }),
)

/**
 * Follows from the table mapping above, where `name` is the package name up to the first number:
 * “Fervanol Forte 1000 mg Tablet” gives “Fervanol Forte”.
 */
export type SampleDrug = (typeof sampleDrugs)[number]

/** By the key of its row: `drugRef('fervanol')`. */
export function drugRef(key: string): Reference {
  // The key must exist in `drugRows`; an unknown one throws here, because there is nothing to take
  // apart.
  const { _id, name } = sampleDrugs.find((drug) => drug.key === key)!
  return { _id, type: 'PHARMADRUG', name }
}

/** What the substances are approved for. */
const indications: Record<string, string> = {
  N02BE01: 'Hafif ve orta şiddetli ağrı\nAteş',
  M01AE01: 'Ağrı, ateş ve iltihabın eşlik ettiği romatizmal hastalıklar',
  J01CA04: 'Duyarlı bakterilerin neden olduğu solunum yolu enfeksiyonları',
  R06AE07: 'Alerjik rinit\nKronik ürtiker',
  A02BC02: 'Gastroözofageal reflü hastalığı',
  D06BA01: 'Yanıklarda enfeksiyonun önlenmesi',
}

/**
 * Only the fields that the keyword search reads. All are optional, since a stored drug may have
 * been entered without them.
 */
interface StoredDrug extends StoredRecord {
  keywords?: string
  atcCodeRef?: Reference
  ingredients?: { name: string }[]
}

/** What a literature scan of a stored drug looks for. */
export function scanKeywordsOf(store: Store, drug: StoredDrug): string[] {
  const code = drug.atcCodeRef?._id
  // Settings belong to an owner and a code, so the drug's own `ownerId` is used and not the sample
  // tenant's. Without a code there is nothing to look up.
  const settings = code ? atcSettings(store, String(drug.ownerId), code) : {}
  // Both lists are comma-separated text, and either may be missing.
  const words = [drug.keywords, settings.keywords].flatMap((text) => text?.split(',') ?? [])
  const names = settings.includeNameInKeywordSearch ? [drug.atcCodeRef!.name] : []
  // Ingredients count only for a drug without a code. With a code, the substance's name is
  // searched only if the settings ask for it.
  const typed = code ? [] : (drug.ingredients ?? []).map(({ name }) => name)
  const all = [...words, ...names, ...typed].map((word) => word?.trim() ?? '')
  // Duplicates go after trimming, and the comparison is exact: “İbrelin, Ibrelin” with a setting
  // of “Ibrelin” leaves two words, in the order in which they first appeared.
  return [...new Set(all.filter(Boolean))]
}

function drugFields(store: Store, drug: SampleDrug, index: number) {
  // Every code in `drugRows` must be known to the ATC tree, or the seed stops here.
  const { Therapeutic, Compound } = atcTreeOf(store, pharmaId, drug.atcCode)!
  // The strength is read out of the package name, so each one needs a whole number followed by mg
  // or ml: “Lakrisol 10 ml Göz Damlası” gives 10 and “ml”.
  const [, amount, unit] = /(\d+) (mg|ml)/.exec(drug.packageName)!
  // Spreads the twelve drugs over time: the first was licensed 15 years ago, the last 4. Below,
  // marketing starts 90 days after the licence, given in milliseconds, and only for the first
  // nine, so the samples also contain drugs without that date. The number in `drugRelationRef`
  // grows by 7 for each drug, which makes 8699700020007 the second one.
  const licensed = yearsAgo(15 - index)
  return {
    _id: drug._id,
    name: drug.name,
    creationDate: daysAgo(420 - index * 25),
    companyRef: pharmaCompanyRef(drug.company),
    keywords: drug.keywords,
    scanFromDate: daysAgo(365),
    scanToDate: daysAgo(-365),
    atcCodePresent: true,
    atcCodeRef: { _id: drug.atcCode, name: Compound.name, type: 'ATC_CODE' },
    ingredients: [{ name: Compound.name, fromAtcCodes: true, atcCode: drug.atcCode }],
    drugType: drug.drugType,
    therapeuticClass: `${Therapeutic._id} : ${Therapeutic.name}`,
    drugForms: [
      {
        drugRelationRef: { _id: String(8_699_700_020_000 + index * 7), name: drug.packageName },
        amount: Number(amount),
        unit,
        routes: [{ ...itemOf(routes, 'tr', drug.route), _class }],
        localLicensePresent: true,
        globalLicensePresent: false,
        approvedIndications: indications[drug.atcCode],
        countryLicenseDate: licensed,
        ...(index < 9 && { marketingDate: licensed + 90 * 86_400_000 }),
      },
    ],
  }
}

/**
 * Province and district must be names that `findPlace` knows, as its result is spread into the
 * address.
 */
function companyFields([key = '', name, province = '', district = '', addressText, contact]: string[]) {
  return {
    _id: pharmaCompanyRef(key)._id,
    _class: companyClass,
    name,
    contact: { nameSurname: contact, phone: '2625550100' },
    address: { countryId: '792', continentId: 'AS', ...findPlace(province, district), addressText },
    creationDate: yearsAgo(3),
  }
}

/** Each company is watched over for both: its reactions and the literature. */
const jobFields = (key: string, contractId: string) => {
  // The contract is copied whole into the job as well as referred to by id, so its id must be
  // present in `jobContracts`.
  const jobContract = jobContracts.find(({ _id }) => _id === contractId)!
  const companyRef = pharmaCompanyRef(key)
  // The id joins company and contract, which keeps the two jobs of one company apart.
  return {
    _id: namedRecordId(`job ${key} ${contractId}`),
    name: jobContract.name,
    jobOwningEntity: { ...companyRef, type: companyClass },
    companyRef,
    eventContractRef: { _id: contractId, name: jobContract.name },
    jobContract,
    jobAccountabilityScope: { _class: '.SelfAccountable' },
    jobAssignments: [
      {
        userRef: pharma.administrator,
        managingRole: 'COORDINATOR',
        defaultAssignment: true,
        approvalInfo: { approved: true, approvalDate: yearsAgo(2), approvedBy: pharma.administrator },
      },
    ],
    durationScope: { _class: '.NonTimeFramed', startDate: yearsAgo(2) },
    creationDate: yearsAgo(2),
  }
}

export default defineArea({
  references: { 'drug-administration-routes': named(routes, () => ({ _class })) },
  seeds: {
    drugs: {
      // Companies and their jobs are added before the drugs that refer to them. Two companies with
      // two contracts each make four jobs.
      fill({ samples, store }) {
        for (const row of rowsOf(companyRows)) {
          samples.add('company', pharma, companyFields(row))
          for (const contract of ['FV_SP', 'LIT_SP']) samples.add('job', pharma, jobFields(row[0]!, contract))
        }
        // The position in `sampleDrugs` drives dates and numbers in `drugFields`, so moving or
        // inserting a row changes those of the rows after it.
        for (const [index, drug] of sampleDrugs.entries())
          samples.add('pharma/drug', pharma, drugFields(store, drug, index))
      },
    },
  },
})
