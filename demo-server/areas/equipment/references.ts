/*
 * Holds the equipment, measurement, danger and chemical vocabularies as text tables and serves
 * them as reference lists. Each table is parsed into objects with ids, names in the requested
 * language and extra fields taken from the remaining columns. Some builders are also exported, so
 * that seeding code can refer to the same entries that the lists return. Tables point at each
 * other by plain id, with no check here that the id exists, so an id changed in one has to be
 * changed in the others. The language argument works the same way throughout: 'tr' takes the
 * Turkish text and anything else the English one.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { itemsOf, named, rowsOf } from '../../seed/table.ts'

/** id | names | group | months between checks. */
export const machineryTypes = `
  101 | Kompresör ve basınçlı hava tankı | Compressor and air receiver | PRESSURE | 12
  102 | Buhar kazanı | Steam boiler | PRESSURE | 12
  103 | Basınçlı gaz tüpü grubu | Gas cylinder bundle | PRESSURE | 12
  201 | Tavan vinci | Overhead crane | LIFTING | 12
  202 | Forklift | Fork-lift truck | LIFTING | 12
  203 | Kule vinç | Tower crane | LIFTING | 6
  204 | Yük asansörü | Goods lift | LIFTING | 12
  205 | Personel yükseltici platform | Aerial work platform | LIFTING | 6
  206 | Transpalet | Pallet truck | LIFTING | 12
  301 | Elektrik panosu ve topraklama | Switchboard and earthing | INSTALLATION | 12
  302 | Yangın söndürme tesisatı | Fire-fighting installation | INSTALLATION | 12
  303 | Havalandırma tesisatı | Ventilation | INSTALLATION | 12
  401 | Eksantrik pres | Eccentric press | BENCH | 12
  402 | CNC torna | CNC lathe | BENCH | 12
  403 | Taşlama tezgâhı | Grinding machine | BENCH | 12
  404 | Kaynak makinesi | Welding machine | BENCH | 12
  405 | Şerit testere | Band saw | BENCH | 12
  406 | Dokuma tezgâhı | Loom | BENCH | 12
  407 | Paketleme makinesi | Packing machine | BENCH | 12
  408 | İndüksiyon ocağı | Induction furnace | BENCH | 6
  409 | Sargı makinesi | Winding machine | BENCH | 12
  501 | Cephe iskelesi | Facade scaffold | SCAFFOLD | 6
  601 | Çekici ve treyler | Tractor and trailer | VEHICLE | 12`

/**
 * Parses the whole table and picks one row by id. A period of '12' turns into YEARLY with size 1,
 * and any other number stays in months, so '6' gives MONTHLY with size 6. The exclamation mark
 * only quiets the type checker: an unknown id yields undefined, and callers that read its fields
 * would throw.
 */
export const machineryType = (id: string, language = 'tr') =>
  itemsOf(machineryTypes, language, (_id, [group, months]) => ({
    group,
    periodicCheckTimeUnit: months === '12' ? 'YEARLY' : 'MONTHLY',
    periodicCheckUnitSize: months === '12' ? 1 : Number(months),
  })).find(({ _id }) => _id === id)!

/**
 * The ids in the first column are what the last column of equipmentTypes points to.
 */
const equipmentGroups = `
  HAND_TOOLS | El aletleri | Hand tools
  MACHINES | Makineler | Machines
  VEHICLES | Araçlar | Vehicles
  OFFICE | Büro donanımı | Office equipment`

/**
 * The last column becomes parentId, so it has to repeat an id of equipmentGroups exactly.
 */
export const equipmentTypes = `
  GRINDER | Avuç taşlama | Angle grinder | HAND_TOOLS
  DRILL | Matkap | Drill | HAND_TOOLS
  KNIFE | Maket bıçağı | Utility knife | HAND_TOOLS
  LATHE | Torna | Lathe | MACHINES
  PRESS | Pres | Press | MACHINES
  WELDER | Kaynak makinesi | Welding machine | MACHINES
  FORKLIFT | Forklift | Fork-lift truck | VEHICLES
  LORRY | Kamyon | Lorry | VEHICLES
  SCREEN | Ekranlı araç | Display screen | OFFICE`

/** Kind of factor | its group and parameters, each with unit and limits. */
const measuredGroups: Record<string, { group: string; subjects: string }[]> = {
  PHYSICAL: [
    {
      group: 'Fiziksel etkenler | Physical factors',
      subjects: `
        1 | Gürültü | Noise | dB(A) | | 85
        2 | Aydınlatma | Lighting | lux | 300 |
        3 | El-kol titreşimi | Hand-arm vibration | m/s² | | 5
        4 | Termal konfor (WBGT) | Thermal comfort (WBGT) | °C | | 26`,
    },
  ],
  CHEMICAL: [
    {
      group: 'Tozlar ve kimyasallar | Dusts and chemicals',
      subjects: `
        11 | Solunabilir toz | Respirable dust | mg/m³ | | 5
        12 | Kristal silika | Crystalline silica | mg/m³ | | 0.05
        13 | Toluen | Toluene | ppm | | 50
        14 | Amonyak | Ammonia | ppm | | 20`,
    },
  ],
  BIOLOGICAL: [
    {
      group: 'Biyolojik etkenler | Biological agents',
      subjects: `
        21 | Lejyonella | Legionella | kob/l | | 100`,
    },
  ],
}

/**
 * An empty cell means that there is no limit. It has to become undefined, since Number('') would
 * give 0 and turn a missing upper limit into one that nearly everything exceeds.
 */
const number = (text: string | undefined) => (text ? Number(text) : undefined)

/**
 * Flattens the kinds of factor into one list of groups, each carrying its kind as subjectType and
 * its parameters as children. The cells after the names are read by position as unit, lower and
 * upper limit, so the empty cell in a noise row has to stay: it gives lowerLimit undefined and
 * upperLimit 85 in dB(A). Lighting is the opposite case, with a lower limit of 300 and no upper
 * one.
 */
export const measuredSubjects = (language = 'tr') =>
  Object.entries(measuredGroups).flatMap(([subjectType, groups]) =>
    groups.map(({ group, subjects }) => ({
      subjectType,
      name: rowsOf(group)[0]![language === 'tr' ? 0 : 1]!,
      children: itemsOf(subjects, language, (_id, [unit, lower, upper]) => ({
        limits: [{ lowerLimit: number(lower), upperLimit: number(upper), unit }],
      })),
    })),
  )

/** Dangers in groups of categories; a more indented line belongs to the one above it. */
const dangers = `
Fiziksel | Physical
  Mekanik | Mechanical
    Yüksekten düşme | Falls from height
    Darbe ve çarpma | Blows and impact
    Kesilme ve delinme | Cuts and punctures
    Kayma ve düşme | Slips and falls
  Isıl | Thermal
    Sıcak ve alev | Heat and flames
    Soğuk | Cold
  Diğer | Other
    Elektrik | Electricity
    Gürültü | Noise
Kimyasal | Chemical
  Aerosoller | Aerosols
    Toz ve lif | Dust and fibres
    Duman | Fumes
  Sıvılar | Liquids
    Sıçrama | Splashes
  Gazlar | Gases
    Gaz ve buhar | Gases and vapours
Biyolojik | Biological
  Mikroorganizmalar | Microorganisms
    Bakteri ve virüs | Bacteria and viruses`

/**
 * A node of the danger tree. The table has three levels, and the nodes of the deepest one keep an
 * empty children list instead of leaving it out.
 */
interface Danger {
  _id: string
  name: string
  children: Danger[]
}

/**
 * Builds the tree in one pass over the indented lines, without recursion. Ids are line positions:
 * 'Fiziksel' is D1, 'Mekanik' D2 and 'Yüksekten düşme' D3. Inserting or moving a line therefore
 * renumbers those after it, while the ids stay the same in both languages.
 */
export function dangerTree(language = 'tr'): Danger[] {
  const top: Danger[] = []
  // above[n] is the list that a line at depth n joins: the top list for depth 0, otherwise the
  // children of the latest line one level up.
  const above: Danger[][] = [top]
  // Trimming drops the newline after the opening backtick, so numbering starts at the first real
  // line. That line has no indent of its own which trimming could damage.
  for (const [index, line] of dangers.trim().split('\n').entries()) {
    // Two spaces make one level, so four spaces before 'Soğuk' give depth 2. A blank line or an
    // odd indent gives a fraction, for which there is no list, and the push below throws.
    const depth = line.search(/\S/) / 2
    const names = line.split('|').map((name) => name.trim())
    const danger = { _id: `D${index + 1}`, name: names[language === 'tr' ? 0 : 1]!, children: [] }
    above[depth]!.push(danger)
    // Replaces the list left by an earlier branch, so that following deeper lines join this
    // danger. A line may go only one level deeper than the one before it; a bigger jump would land
    // in an older branch or find no list.
    above[depth + 1] = danger.children
  }
  return top
}

/** Parts of the body that equipment protects; the client has their texts. */
export const protectedParts = rowsOf(`
  SKULL | HEAD
  HEAD_WHOLE | HEAD
  EAR | HEAD
  EYE | HEAD
  RESPIRATORY | HEAD
  FACE | HEAD
  HAND | UPPERTORSO
  ARM_PARTS | UPPERTORSO
  TORSO | UPPERTORSO
  FEET | LOWERTORSO
  LEG_PARTS | LOWERTORSO
  SKIN | OTHER
  PARENTERAL | OTHER
  WHOLE | OTHER`).map(([name, area]) => ({ _id: name!, name: name!, area }))

/** id | hazard statement | hazard type | class | category | pictogram | states | precautions. */
const hazardClasses = `
  H225 | Kolay alevlenir sıvı ve buhar | Highly flammable liquid and vapour | PHYSICAL | Alevlenir sıvılar / Flammable liquids | 2 | GHS02 | LIQUID | P210 P233, P370+P378, P403+P235, P501
  H226 | Alevlenir sıvı ve buhar | Flammable liquid and vapour | PHYSICAL | Alevlenir sıvılar / Flammable liquids | 3 | GHS02 | LIQUID | P210 P233, P370+P378, P403+P235, P501
  H280 | Basınçlı gaz içerir; ısıtıldığında patlayabilir | Contains gas under pressure; may explode if heated | PHYSICAL | Basınç altındaki gazlar / Gases under pressure | 1 | GHS04 | GAS | , , P410+P403,
  H290 | Metalleri aşındırabilir | May be corrosive to metals | PHYSICAL | Metaller için aşındırıcı / Corrosive to metals | 1 | GHS05 | LIQUID SOLID | P234, , P406,
  H301 | Yutulması hâlinde toksiktir | Toxic if swallowed | HEALTH | Akut toksisite / Acute toxicity | 3 | GHS06 | LIQUID SOLID | P264 P270, P301+P310, P405, P501
  H314 | Ciddi cilt yanıklarına ve göz hasarına yol açar | Causes severe skin burns and eye damage | HEALTH | Cilt aşınması / Skin corrosion | 1 | GHS05 | LIQUID SOLID | P264 P280, P303+P361+P353 P305+P351+P338, P405, P501
  H317 | Alerjik cilt reaksiyonlarına yol açar | May cause an allergic skin reaction | HEALTH | Cilt hassaslaştırması / Skin sensitisation | 1 | GHS07 | LIQUID SOLID | P280, P302+P352, , P501
  H319 | Ciddi göz tahrişine yol açar | Causes serious eye irritation | HEALTH | Göz tahrişi / Eye irritation | 2 | GHS07 | LIQUID SOLID | P264 P280, P305+P351+P338, ,
  H331 | Solunması hâlinde toksiktir | Toxic if inhaled | HEALTH | Akut toksisite / Acute toxicity | 3 | GHS06 | GAS LIQUID | P261 P271, P304+P340, P403+P233, P501
  H336 | Rehavete veya baş dönmesine yol açabilir | May cause drowsiness or dizziness | HEALTH | Belirli hedef organ toksisitesi / Specific target organ toxicity | 3 | GHS07 | LIQUID | P261 P271, P304+P340, P403+P233, P501
  H351 | Kansere yol açma şüphesi var | Suspected of causing cancer | HEALTH | Kanserojenite / Carcinogenicity | 2 | GHS08 | LIQUID SOLID | P280, , P405, P501
  H400 | Sucul ortamda çok toksiktir | Very toxic to aquatic life | ENVIRONMENT | Sucul ortam için zararlı / Hazardous to the aquatic environment | 1 | GHS09 | LIQUID GAS | P273, P391, , P501`

/**
 * Turns each hazard row into a classification with its precaution codes sorted by purpose.
 * hazardStatement is copied from name in a second pass, because the callback receives just the id
 * and the remaining cells, not the name chosen for the language.
 */
export const ghsClassifications = (language = 'tr') =>
  itemsOf(hazardClasses, language, (_id, cells) => {
    // The cells begin after the id and the two statements, so hazardType is the fourth column of
    // the table.
    const [hazardType, names = '', category, pictogram, states = '', sections = ''] = cells
    // Commas separate the four purposes and spaces the codes within one, while a plus sign joins
    // codes into a single statement and is left alone. For H280, ', , P410+P403,' gives two empty
    // lists, then ['P410+P403'], then another empty list. Without the filter an empty part would
    // yield a list holding one empty string. The commas must stay even where nothing stands
    // between them, or later codes would slip into the wrong purpose.
    const [prevention, response, storage, disposal] = sections
      .split(',')
      .map((codes) => codes.trim().split(/\s+/).filter(Boolean))
    // hazardClass comes from a single cell with both languages around ' / ', so 'Akut toksisite /
    // Acute toxicity' gives its first half for 'tr' and its second otherwise. The spaces around
    // the slash are part of the separator.
    return {
      _class: 'com.halvestor.tulan.model.chemical.GhsClassification',
      hazardType,
      hazardClass: names.split(' / ')[language === 'tr' ? 0 : 1],
      category,
      subCategory: 'N/A',
      physicalStates: states.split(' '),
      pictograms: [pictogram],
      preventionPCodeIds: prevention,
      responsePCodeIds: response,
      storagePCodeIds: storage,
      disposalPCodeIds: disposal ?? [],
    }
  }).map((classification) => ({ ...classification, hazardStatement: classification.name }))

/**
 * Ids have to match the codes in the last column of hazardClasses, combined ones included:
 * 'P403+P233' and 'P403+P235' are separate entries, not sums of single codes.
 */
const precautions = `
  P210 | Isıdan, kıvılcımdan ve alevden uzak tutun | Keep away from heat, sparks and open flames
  P233 | Kabı sıkıca kapalı tutun | Keep container tightly closed
  P234 | Yalnızca orijinal ambalajında saklayın | Keep only in original packaging
  P261 | Tozunu, gazını veya buharını solumaktan kaçının | Avoid breathing dust, gas or vapours
  P264 | Kullandıktan sonra ellerinizi iyice yıkayın | Wash hands thoroughly after handling
  P270 | Kullanırken yemeyin, içmeyin, sigara içmeyin | Do not eat, drink or smoke when using this product
  P271 | Yalnızca açık havada veya iyi havalandırılan yerde kullanın | Use only outdoors or in a well-ventilated area
  P273 | Çevreye verilmesinden kaçının | Avoid release to the environment
  P280 | Koruyucu eldiven, giysi ve gözlük kullanın | Wear protective gloves, clothing and eye protection
  P301+P310 | Yutulursa: hemen doktora başvurun | If swallowed: immediately call a doctor
  P302+P352 | Cilde temas ederse: bol suyla yıkayın | If on skin: wash with plenty of water
  P303+P361+P353 | Cilde temas ederse: kirlenen giysileri çıkarın, duş alın | If on skin: take off contaminated clothing and rinse
  P304+P340 | Solunursa: kişiyi temiz havaya çıkarın | If inhaled: remove person to fresh air
  P305+P351+P338 | Göze kaçarsa: birkaç dakika suyla durulayın | If in eyes: rinse cautiously with water for several minutes
  P370+P378 | Yangında köpük veya kuru toz kullanın | In case of fire: use foam or dry powder
  P391 | Döküleni toplayın | Collect spillage
  P403+P233 | İyi havalandırılan yerde, kapalı kapta saklayın | Store in a well-ventilated place, tightly closed
  P403+P235 | İyi havalandırılan serin yerde saklayın | Store in a well-ventilated, cool place
  P405 | Kilit altında saklayın | Store locked up
  P406 | Aşınmaya dayanıklı kapta saklayın | Store in a corrosion-resistant container
  P410+P403 | Güneşten koruyun, iyi havalandırılan yerde saklayın | Protect from sunlight, store in a well-ventilated place
  P501 | İçeriğini ve kabını yetkili tesiste bertaraf edin | Dispose of contents and container at an approved facility`

/**
 * Lists come in three forms: tables wrapped by named, functions that build the list for the
 * language of the request, and protectedParts as a plain array, which has no texts to translate.
 */
const references: Record<string, ReferenceList> = {
  'machinery-types': named(machineryTypes, (_id) => {
    // machineryType is called without a language here, so its name is the Turkish one. It is taken
    // out so that it does not travel with the extra fields into a list for another language.
    const { name: _name, ...type } = machineryType(_id)
    return type
  }),
  'equipment-type-groups': named(equipmentGroups),
  'equipment-types': named(equipmentTypes, (_id, [parentId]) => ({ parentId })),
  // The nested lists are built by their own functions, as they have children and not just flat
  // rows.
  qualisubjects: ({ language }) => measuredSubjects(language),
  dangers: ({ language }) => dangerTree(language),
  ppebodyparts: protectedParts,
  'ghs-classifications': ({ language }) => ghsClassifications(language),
  'p-codes': named(precautions),
}

export default defineArea({ references })
