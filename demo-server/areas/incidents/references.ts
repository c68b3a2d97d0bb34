/*
 * Holds the code tables for incidents and root causes as text and turns them into reference lists
 * in the language asked for. Each row starts with a code and its Turkish and English names;
 * further cells carry extra data. Tables with heading codes go through grouped, flat ones through
 * named, and the category lists through causeList, which builds trees. Other modules use the
 * exported tables and causeList directly, so a changed code reaches them too.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { itemsOf, named, rowsOf } from '../../seed/table.ts'

/** A code that ends in 0 heads the codes that follow it and is not chosen itself. */
const grouped = (text: string): ReferenceList =>
  named(text, (_id, _cells, language) => {
    // Headings stay in the list so that they can be shown, but are marked as not selectable.
    if (_id.endsWith('0')) return { nonSelectable: true }
    // The group is the last heading whose code sorts before this one. Codes are compared as text,
    // so all codes of a table need the same width, and headings must stand in ascending order. For
    // 022 the headings 010 and 020 qualify and 020 wins, giving 'Bone fractures' in English. A
    // code before the first heading gets no group name.
    return {
      groupName: itemsOf(text, language).findLast((one) => one._id.endsWith('0') && one._id < _id)?.name,
    }
  })

/** European statistics on accidents at work: what was hurt, and how. */
export const injuryTypes = `
  010 | Yaralar ve yüzeysel yaralanmalar | Wounds and superficial injuries
  011 | Yüzeysel yaralanma | Superficial injury
  012 | Açık yara | Open wound
  020 | Kemik kırıkları | Bone fractures
  021 | Kapalı kırık | Closed fracture
  022 | Açık kırık | Open fracture
  030 | Çıkık, burkulma ve zorlanmalar | Dislocations, sprains and strains
  031 | Çıkık | Dislocation
  032 | Burkulma ve zorlanma | Sprain or strain
  040 | Uzuv kayıpları | Amputations
  041 | Uzuv kopması | Traumatic amputation
  050 | Beyin sarsıntısı ve iç yaralanmalar | Concussion and internal injuries
  051 | Beyin sarsıntısı | Concussion
  060 | Yanık, haşlanma ve donma | Burns, scalds and frostbite
  061 | Isı yanığı | Thermal burn
  062 | Kimyasal yanık | Chemical burn
  070 | Zehirlenme ve enfeksiyonlar | Poisonings and infections
  071 | Akut zehirlenme | Acute poisoning
  090 | Ses, titreşim ve basınç etkileri | Effects of sound, vibration and pressure
  091 | Akut işitme kaybı | Acute hearing loss
  110 | Diğer yaralanmalar | Other injuries
  111 | Elektrik şoku | Electric shock
  129 | Birden çok yaralanma | Multiple injuries`

/**
 * Code 31 has no heading 30 and so falls under 20, 'Neck and back'. Adding a row 30 would move it
 * to a new group.
 */
export const bodyParts = `
  10 | Baş | Head
  11 | Kafa ve beyin | Skull and brain
  12 | Yüz | Face
  13 | Göz | Eye
  14 | Kulak | Ear
  20 | Boyun ve sırt | Neck and back
  21 | Boyun | Neck
  31 | Sırt ve omurga | Back and spine
  40 | Gövde | Torso
  41 | Göğüs kafesi | Rib cage
  43 | Karın bölgesi | Abdomen
  50 | Üst uzuvlar | Upper limbs
  51 | Omuz | Shoulder
  52 | Kol ve dirsek | Arm and elbow
  53 | El | Hand
  54 | Parmak | Finger
  55 | Bilek | Wrist
  60 | Alt uzuvlar | Lower limbs
  61 | Kalça | Hip
  62 | Bacak ve diz | Leg and knee
  63 | Ayak bileği | Ankle
  64 | Ayak | Foot
  70 | Bütün vücut | Whole body
  78 | Vücudun birden çok bölgesi | Several parts of the body`

/**
 * Codes 12 to 16 share heading 10, since the nearest heading below counts and not the distance to
 * it.
 */
export const contactModes = `
  10 | Elektrik, sıcaklık veya tehlikeli maddeyle temas | Contact with electricity, heat or hazardous substances
  12 | Elektrikle doğrudan temas | Direct contact with electricity
  13 | Çıplak alev veya sıcak cisimle temas | Contact with a naked flame or a hot object
  15 | Tehlikeli maddeyi soluma | Inhaling a hazardous substance
  16 | Tehlikeli maddenin cilde veya göze teması | Hazardous substance on the skin or in the eyes
  30 | Sabit cisme çarpma | Impact against a stationary object
  31 | Düşme sonucu çarpma | Crash after a fall
  32 | Yürürken veya koşarken çarpma | Walking or running into something
  40 | Hareketli cismin çarpması | Struck by an object in motion
  41 | Fırlayan parçanın çarpması | Struck by a flying object
  42 | Düşen cismin çarpması | Struck by a falling object
  45 | Aracın çarpması | Struck by a vehicle
  50 | Keskin, sivri veya sert cisimle temas | Contact with a sharp, pointed or rough object
  51 | Kesilme | Cut
  60 | Sıkışma ve ezilme | Trapped or crushed
  63 | İki cisim arasında sıkışma | Trapped between two objects
  70 | Zorlanma | Physical stress
  71 | Kas ve iskelet sisteminin zorlanması | Strain on muscles and skeleton`

/**
 * Several headings span more than one ten: 021 belongs to 010, 071 to 060, the codes 111 to 122 to
 * 100, and 151 and 171 to 140. A new heading in between would regroup the codes after it.
 */
const materialAgents = `
  010 | Binalar ve yüzeyler | Buildings and surfaces
  011 | Zemin | Floor at ground level
  021 | Merdiven, iskele ve platform | Ladder, scaffold or platform
  060 | El aletleri | Hand tools
  061 | Elle çalışan el aleti | Hand tool without a motor
  071 | Motorlu el aleti | Powered hand tool
  100 | Makineler ve taşıyıcılar | Machines and conveyors
  101 | Sabit makine | Fixed machine
  111 | Konveyör ve kaldırma ekipmanı | Conveyor or lifting equipment
  121 | Forklift ve istif makinesi | Fork-lift or stacker
  122 | Kamyon ve otomobil | Lorry or car
  140 | Malzemeler ve diğerleri | Materials and others
  141 | Malzeme, parça ve ambalaj | Materials, parts and packages
  151 | Kimyasal madde | Chemical substance
  171 | Büro donanımı | Office equipment`

/**
 * Each code here shares its first digit with its heading, for example 53 with 50.
 */
const workingProcesses = `
  10 | Üretim ve depolama | Production and storing
  11 | Üretim, işleme | Production, processing
  12 | Depolama | Storing
  20 | Kazı ve inşaat | Excavation and construction
  22 | Yeni inşaat | New construction
  50 | Hazırlık, kurulum ve bakım | Setting up, installing and maintaining
  51 | Makine ayarı ve kurulumu | Setting up machines
  53 | Bakım ve onarım | Maintenance and repair
  55 | Temizlik | Cleaning
  60 | Hareket | Movement
  61 | Yer değiştirme ve taşıma | Moving about and transport`

/**
 * No code ends in 0, so there are no headings; the list is served flat through named.
 */
const workstations = `
  1 | Olağan çalışma yeri | Usual workstation
  2 | Geçici veya gezici çalışma yeri | Occasional or mobile workstation
  9 | Diğer | Other`

/**
 * Flat like the workstations: each row can be chosen and none has a group.
 */
const incidentLocations = `
  1 | İşyerinde | At the workplace
  2 | İşyerinin eklentilerinde | On the premises around it
  3 | Görevle gönderilen yerde | Where the person was sent to work
  4 | İşe gidiş veya dönüş yolunda | On the way to or from work
  5 | Trafikte | On the road`

/**
 * Code 061 falls under 040, 'Other areas', because no heading 060 exists.
 */
const workingEnvironments = `
  010 | Sanayi alanı | Industrial site
  011 | Üretim alanı | Production area
  012 | Bakım atölyesi | Maintenance workshop
  013 | Depo ve yükleme alanı | Storage and loading area
  020 | Yapı alanı | Construction site
  021 | Yeni yapı | New building
  040 | Diğer alanlar | Other areas
  041 | Büro | Office
  061 | Yol ve otopark | Road and car park`

/**
 * Heading 30 also covers 41, 51 and 61, which have no headings of their own.
 */
const physicalActivities = `
  10 | Makine kullanma | Operating machines
  11 | Makineyi çalıştırma ve durdurma | Starting and stopping a machine
  12 | Makineyi besleme ve boşaltma | Feeding and unloading a machine
  20 | El aletiyle çalışma | Working with hand-held tools
  21 | Elle çalışan aletle çalışma | Working with tools without a motor
  22 | Motorlu aletle çalışma | Working with powered tools
  30 | Taşıma ve hareket | Handling and moving
  31 | Araç kullanma | Driving a vehicle
  41 | Cisimleri elle tutma ve yerleştirme | Handling objects
  51 | Elle taşıma | Carrying by hand
  61 | Yürüme, inme ve çıkma | Walking, climbing up and down`

/**
 * Headings 10 to 50 and 70 each cover the codes of their own ten, so 33 belongs to 30 and 71 to
 * 70.
 */
const deviations = `
  10 | Elektrik arızası, patlama veya yangın | Electrical problem, explosion or fire
  11 | Elektrik arızası | Electrical fault
  13 | Yangın | Fire
  20 | Taşma, sızma veya buharlaşma | Overflow, leak or vaporisation
  22 | Sıvı sızması veya sıçraması | Liquid leaking or splashing
  30 | Malzemenin kırılması, kayması veya düşmesi | Material breaking, slipping or falling
  32 | Malzemenin parçalanması | Material bursting
  33 | Malzemenin yukarıdan düşmesi | Material falling from above
  40 | Kontrolün kaybedilmesi | Loss of control
  41 | Makinenin kontrolünün kaybedilmesi | Loss of control of a machine
  42 | Aracın kontrolünün kaybedilmesi | Loss of control of a vehicle
  43 | El aletinin kontrolünün kaybedilmesi | Loss of control of a tool
  50 | Kayma, takılma ve düşme | Slipping, stumbling and falling
  51 | Yüksekten düşme | Fall to a lower level
  52 | Aynı seviyede düşme | Fall on the same level
  70 | Zorlayıcı vücut hareketi | Body movement under stress
  71 | Kaldırma veya taşıma sırasında zorlanma | Strain while lifting or carrying`

/**
 * These codes are words; the rule about a final 0 does not apply, and the list stays flat.
 */
const expenditureCategories = `
  TREATMENT | Tedavi giderleri | Medical treatment
  DAMAGE | Makine ve malzeme hasarı | Damage to machines and material
  DOWNTIME | Üretim kaybı | Lost production
  COMPENSATION | Tazminat | Compensation
  LEGAL | Hukuki giderler | Legal costs
  OTHER | Diğer | Other`

/**
 * After the names come the hierarchy, the use of categories, the use of critical factors and the
 * default view, in the order in which 'root-cause-methods' takes them apart. CAUSE_LIST leaves out
 * the last cell and so has no default view.
 */
export const analysisMethods = `
  FIVE_WHYS | 5 Neden | Five whys | Tree | WithoutCategory | WithCriticalFactor | Tree
  CAUSE_TREE | Neden ağacı | Cause tree | Tree | WithCategory | WithCriticalFactor | CategoryTree
  ISHIKAWA | Balık kılçığı | Fishbone | Tree | WithCategory | WithCriticalFactor | Ishikawa
  CAUSE_LIST | Neden listesi | List of causes | List | WithoutCategory | WithoutCriticalFactor`

/** Lists of causes; a cause without a parent is at the top. */
export const causeLists = `
  ISHIKAWA | Balık kılçığı (6M) | Fishbone (6M)
  GENERAL | Genel kök nedenler | General root causes`

/**
 * The keys must match the codes in causeLists, because causeList looks an id up there and then
 * reads its rows here. A fourth cell names the parent by its code within the same list; rows
 * without it are at the top.
 */
const causes: Record<string, string> = {
  ISHIKAWA: `
    MAN | İnsan | People
    MACHINE | Makine | Machine
    METHOD | Yöntem | Method
    MATERIAL | Malzeme | Material
    MEASUREMENT | Ölçüm | Measurement
    ENVIRONMENT | Çevre | Environment`,
  GENERAL: `
    PERSONAL | Kişisel etkenler | Personal factors
    KNOWLEDGE | Bilgi ve beceri eksikliği | Lack of knowledge or skill | PERSONAL
    FATIGUE | Yorgunluk | Fatigue | PERSONAL
    JOB | İşe bağlı etkenler | Job factors
    MAINTENANCE | Yetersiz bakım | Poor maintenance | JOB
    GUARDING | Eksik koruyucu donanım | Missing guards | JOB
    PROCEDURE | Talimatlar | Procedures | JOB
    PROCEDURE_MISSING | Talimatın olmaması | No procedure | PROCEDURE
    PROCEDURE_IGNORED | Talimatın uygulanmaması | Procedure not followed | PROCEDURE
    ORGANISATION | Yönetim sistemi | Management system
    SUPERVISION | Yetersiz gözetim | Poor supervision | ORGANISATION
    PLANNING | Yetersiz planlama | Poor planning | ORGANISATION`,
}

/**
 * A node of the category tree; a category with nothing below it has an empty list of children, not
 * a missing one.
 */
export interface Cause {
  _id: string
  name: string
  children: Cause[]
}

/**
 * Builds one category list as a tree and as a map by id. An id that causeLists does not know gives
 * undefined, which callers have to handle.
 */
export function causeList(id: string, language: string) {
  const list = itemsOf(causeLists, language).find(({ _id }) => _id === id)
  if (!list) return undefined
  // Rows and items come from the same text in the same order, so one index serves both; the rows
  // are needed for the parent cell.
  const rows = rowsOf(causes[id]!)
  const items: Cause[] = itemsOf(causes[id]!, language).map(({ _id, name }) => ({ _id, name, children: [] }))
  // The map holds the same objects as items, not copies. Children pushed below therefore show up
  // in the tree and in the map alike. It is complete before linking starts, so a child may stand
  // before its parent.
  const itemsMap = Object.fromEntries(items.map((item) => [item._id, item]))
  // The filter does two jobs: it hangs each item under its parent and keeps only items without
  // one. In GENERAL, PROCEDURE_MISSING goes into PROCEDURE, PROCEDURE goes into JOB, and PERSONAL,
  // JOB and ORGANISATION remain at the top.
  const top = items.filter((item, index) => {
    const parent = itemsMap[rows[index]![3] ?? '']
    parent?.children.push(item)
    return !parent
  })
  // In GENERAL only the lowest causes are offered for selection; ISHIKAWA is flat, so the
  // restriction is off there.
  return { ...list, items: top, itemsMap, onlyLastChildrenSelectable: id === 'GENERAL' }
}

/**
 * The keys are the names under which the lists are requested. A method with categories defaults to
 * the list that bears its own code, if there is one: ISHIKAWA gets ISHIKAWA, CAUSE_TREE falls back
 * to GENERAL, and the methods without categories get none. For 'root-cause-categories', a further
 * id selects one list, and without it all lists are returned.
 */
const references: Record<string, ReferenceList> = {
  'injury-types': grouped(injuryTypes),
  injurybodyparts: grouped(bodyParts),
  'contact-modes': grouped(contactModes),
  'material-agents': grouped(materialAgents),
  'working-processes': grouped(workingProcesses),
  workstations: named(workstations),
  'incident-locations': named(incidentLocations),
  'working-environments': grouped(workingEnvironments),
  'physical-activities': grouped(physicalActivities),
  deviations: grouped(deviations),
  'expenditure-categories': named(expenditureCategories),
  'root-cause-methods': named(
    analysisMethods,
    (_id, [hierarchyType, categoryType, criticalFactorType, defaultVisualization]) => ({
      _class: 'com.halvestor.tulan.model.rootcause.RootCauseMethodDefinition',
      hierarchyType,
      categoryType,
      criticalFactorType,
      defaultVisualization,
      defaultCategoryListId: categoryType === 'WithCategory' ? (causes[_id] ? _id : 'GENERAL') : undefined,
    }),
  ),
  'root-cause-categories': ({ language, rest: [id] }) =>
    id ? causeList(id, language) : Object.keys(causes).map((list) => causeList(list, language)),
}

export default defineArea({ references })
