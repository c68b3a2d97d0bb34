/*
 * Turns three small text tables and the server's list of module ids into a module catalogue in one
 * language. Each table row is an id followed by a Turkish and an English text; `moduleNames` may
 * add the id of the parent module as a fourth column. `catalogueIn` joins the tables by id and
 * appends the ids that `moduleNames` lacks. The area serves the result as the `modules` reference,
 * and `activeModulesOf` cuts it down to the modules stored on a tenant's record.
 */
import { moduleIds } from '../../access/modules.ts'
import { defineArea } from '../../areas.ts'
import { itemsOf } from '../../seed/table.ts'

/** Modules that a tenant sees; the others belong to one of them and are left out of its list. */
const moduleNames = `
  SAFETY | İş güvenliği | Occupational safety
  HEALTHCARE | İş sağlığı | Occupational health
  MULTICOMPANY | Çoklu işyeri | Several companies
  INCIDENT | Olay ve kazalar | Incidents | SAFETY
  NEARMISS | Ramak kala | Near misses | SAFETY
  NCR | Uygunsuzluklar | Non-conformities | SAFETY
  NCRSET | Saha denetimleri | Site inspections | NCR
  PREVENTIVE | Düzeltici faaliyetler | Corrective actions | SAFETY
  ROOTCAUSE | Kök neden analizi | Root-cause analysis | INCIDENT
  INCIDENT_INVESTIGATION | Kaza araştırması | Investigations | INCIDENT
  WORK_STOP | İş durdurma | Stop-work orders | SAFETY
  RISK_ASSESSMENT | Risk değerlendirmesi | Risk assessments | SAFETY
  RISK_MANAGEMENT | Risk kütüğü | Risk register | RISK_ASSESSMENT
  CHECKLIST | Kontrol listeleri | Checklists | SAFETY
  MACHINERY | İş ekipmanları | Work equipment | SAFETY
  EQUIPMENTMAINTENANCE | Periyodik kontroller | Equipment inspections | MACHINERY
  PPE | Kişisel koruyucu donanım | Protective equipment | SAFETY
  CHEMICAL | Kimyasallar | Chemicals | SAFETY
  MEASUREMENT | Ortam ölçümleri | Workplace measurements | SAFETY
  DRILL | Tatbikatlar | Drills | SAFETY
  EMERGENCY_PLAN | Acil durum planları | Emergency plans | SAFETY
  BLUEPRINT | Krokiler | Floor plans | EMERGENCY_PLAN
  MEETING | Kurul toplantıları | Committee meetings | SAFETY
  SUGGESTION | Öneriler | Suggestions | SAFETY
  TRAINING | Eğitimler | Trainings | SAFETY
  CERTIFICATE | Sertifikalar | Certificates | TRAINING
  LMS | Çevrim içi kurslar | Online courses | TRAINING
  MANDATORY_EXAM | İşe giriş ve periyodik muayeneler | Admittance and periodic examinations | HEALTHCARE
  ADHOC_EXAM | Poliklinik | Clinic | HEALTHCARE
  VACCINATION | Aşılar | Vaccinations | HEALTHCARE
  HEALTH_PERMIT | Çalışma izinleri | Fitness permits | HEALTHCARE
  STOCK_ITEM | İlaç stoğu | Drug stock | HEALTHCARE
  IBYS | Bakanlık bildirimleri | Reports to the ministry | HEALTHCARE
  SUBCONTRACTOR | Alt işverenler | Subcontractors
  SUBCONTRACTOR_EMPLOYEE | Alt işveren çalışanları | Subcontractor employees | SUBCONTRACTOR
  SUBCONTRACTOR_MACHINERY | Alt işveren makineleri | Subcontractor machinery | SUBCONTRACTOR
  SECURITY_QR | Kapı güvenliği | Gate security | SUBCONTRACTOR
  METRIC | Göstergeler | Metrics
  METRIC_REPORTS | Gösterge raporları | Metric reports | METRIC
  SUSTAINABILITY | Sürdürülebilirlik | Sustainability | METRIC
  EMPLOYEE | Çalışanlar | Employees
  EMPLOYEE_SET | Çalışan grupları | Employee groups | EMPLOYEE
  TASKMANAGEMENT | Görevler | Tasks
  HIERARCHY | Organizasyon şeması | Organisational chart | MULTICOMPANY
  VELSHARE | Çalışan portalı | Employee self-service`

/**
 * Keyed by the ids of `moduleNames`. A module without a row here gets an undefined description,
 * which JSON leaves out.
 */
const descriptions = `
  SAFETY | İş güvenliği uzmanının günlük kayıtları | The daily records of the safety specialist
  HEALTHCARE | Sağlık gözetimi ve revir kayıtları | Health surveillance and the clinic's records
  MULTICOMPANY | Birden çok işyerini tek hesaptan yönetme | Many workplaces under one account
  INCIDENT | Kazaların bildirimi ve takibi | Reporting accidents and following them up
  NEARMISS | Zarara yol açmayan olayların kaydı | Events that did no harm, but could have
  NCR | Tespitlerin kaydı ve kapatılması | Recording findings and closing them
  NCRSET | Bir denetimin tespitleri tek raporda | The findings of one visit in one report
  PREVENTIVE | Sorumlusu ve termini olan önlemler | Measures with an owner and a due date
  ROOTCAUSE | Neden ağaçları ve balık kılçığı | Cause trees and fishbone diagrams
  TRAINING | Eğitim planlama ve katılım | Planning trainings and recording attendance
  SUBCONTRACTOR | Alt işveren evrakı ve saha girişi | Documents and site admission of other firms`

/**
 * Joined like the descriptions, by id. A row whose id is missing from `moduleNames` would be
 * looked up by nothing and so not show.
 */
const features = `
  INCIDENT | Tanıklar, kanıtlar, maliyetler | Witnesses, evidence, costs
  NCR | Fotoğraflar, risk puanı | Photos, risk score
  TRAINING | Yoklama, sertifika | Attendance, certificates`

/**
 * The fallback for modules that have no row with a proper name: HEALTH_PERMIT would become "Health
 * permit". The result is the same in both languages.
 */
const nameFromId = (id: string) => id[0] + id.slice(1).toLowerCase().replaceAll('_', ' ')

/** The listed modules first. */
function catalogueIn(language: string) {
  // Reads a table in the asked language into a map from id to text, so that joining is a lookup
  // and the row order of the side tables doesn't matter.
  const textsOf = (rows: string) => new Map(itemsOf(rows, language).map(({ _id, name }) => [_id, name]))
  // Both maps are made before the main table is read, because the callback below looks up every
  // listed id in them.
  const [described, featured] = [textsOf(descriptions), textsOf(features)]
  // The callback gets the id and the columns after the two texts. A row without a fourth column
  // gives an undefined `parentId`, as SAFETY does, while ROOTCAUSE gets INCIDENT.
  const listed = itemsOf(moduleNames, language, (id, [parentId]) => ({
    parentId,
    description: described.get(id),
    features: featured.get(id),
  }))
  // An id known to the access rules but missing from `moduleNames` still has to be in the
  // catalogue, since `activeModulesOf` drops what it can't find there. The flag marks it as one
  // not to list.
  const hidden = moduleIds
    .filter((id) => !listed.some(({ _id }) => _id === id))
    .map((_id) => ({ _id, name: nameFromId(_id), hideFromModuleList: true }))
  // Listed modules keep the row order of `moduleNames`, and the hidden ones follow in the order of
  // `moduleIds`.
  return [...listed, ...hidden].map((module) => ({ ...module, productName: 'Tasmolinde' }))
}

/** These modules as a tenant's record has them. */
export const activeModulesOf = (ids: readonly string[], activationDate = Date.now()) =>
  catalogueIn('tr')
    .filter(({ _id }) => ids.includes(_id))
    .map(({ _id, name }) => ({ module: { _id, name, type: '.TulanModule' }, activationDate }))

/**
 * The reference is built anew in the language of each request, whereas `activeModulesOf` takes the
 * Turkish names. That function also follows the order of the catalogue rather than of its `ids`,
 * so a repeated id gives one entry and an unknown id gives none.
 */
export default defineArea({ references: { modules: ({ language }) => catalogueIn(language) } })
