/*
 * Holds the lists of places that addresses refer to: countries, the provinces of Turkey with
 * districts, and subdivisions of a few more countries. All but the country names are built once on
 * loading, since those depend on the user's language. The lists are joined by ids: the countryId
 * of a subdivision is the numeric code of its country. Province and district ids come from
 * positions in the texts below, so changing an order there changes ids.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'

/** Numeric codes that are no longer in use; their countries have a newer one. */
const withdrawn = new Set([
  172, 200, 230, 249, 278, 280, 530, 532, 536, 582, 720, 736, 810, 830, 886, 890, 891,
])

/**
 * Takes the letters from the runtime's locale data instead of a table: 792 becomes und-792, whose
 * region reads TR. A number without a country, such as 001, keeps its digits and is dropped by the
 * last test.
 */
const countryCodes = Array.from({ length: 899 }, (_, index) => index + 1)
  .filter((code) => !withdrawn.has(code))
  .map((code) => String(code).padStart(3, '0'))
  .map((code) => ({ code, region: new Intl.Locale(`und-${code}`).region ?? '' }))
  .filter(({ region }) => /^[A-Z]{2}$/.test(region))

/** Countries by their ISO 3166-1 numeric codes, named in the user's language. */
export const countries: ReferenceList = ({ language }) => {
  // The second set of names is always English, whatever language is asked for.
  const names = new Intl.DisplayNames(language, { type: 'region' })
  const english = new Intl.DisplayNames('en', { type: 'region' })
  // Sorted after naming and by the rules of the language, so the order differs from one language
  // to another.
  return countryCodes
    .map(({ code, region }) => ({
      _id: code,
      name: names.of(region) ?? region,
      englishName: english.of(region),
      alphabeticCode: region,
    }))
    .toSorted((a, b) => a.name.localeCompare(b.name, language))
}

/**
 * The order is fixed by the province numbers and is not quite alphabetical: Adana is 01, İstanbul
 * 34, Düzce 81. Names are split at white space, so each must be a single word.
 */
const provinceNames = `
  Adana Adıyaman Afyonkarahisar Ağrı Amasya Ankara Antalya Artvin Aydın Balıkesir Bilecik Bingöl Bitlis Bolu
  Burdur Bursa Çanakkale Çankırı Çorum Denizli Diyarbakır Edirne Elazığ Erzincan Erzurum Eskişehir Gaziantep
  Giresun Gümüşhane Hakkâri Hatay Isparta Mersin İstanbul İzmir Kars Kastamonu Kayseri Kırklareli Kırşehir
  Kocaeli Konya Kütahya Malatya Manisa Kahramanmaraş Mardin Muğla Muş Nevşehir Niğde Ordu Rize Sakarya Samsun
  Siirt Sinop Sivas Tekirdağ Tokat Trabzon Tunceli Şanlıurfa Uşak Van Yozgat Zonguldak Aksaray Bayburt Karaman
  Kırıkkale Batman Şırnak Bartın Ardahan Iğdır Yalova Karabük Kilis Osmaniye Düzce`
  .trim()
  .split(/\s+/)

/** Districts of the provinces where the sample companies are; the others have their centre. */
const districts: Record<string, string> = {
  Ankara: 'Altındağ Çankaya Etimesgut Kahramankazan Keçiören Mamak Polatlı Sincan Yenimahalle',
  Bursa: 'Gemlik İnegöl Karacabey Kestel Mudanya Nilüfer Osmangazi Yıldırım',
  Denizli: 'Honaz Merkezefendi Pamukkale Sarayköy',
  İstanbul:
    'Arnavutköy Başakşehir Beylikdüzü Büyükçekmece Esenyurt Kadıköy Kartal Pendik Silivri Şişli Tuzla Ümraniye',
  İzmir: 'Aliağa Bornova Çiğli Gaziemir Kemalpaşa Konak Menemen Torbalı',
  Kocaeli: 'Başiskele Çayırova Darıca Derince Dilovası Gebze İzmit Körfez',
  Konya: 'Karatay Meram Selçuklu',
  Manisa: 'Akhisar Salihli Turgutlu Yunusemre',
  Mersin: 'Akdeniz Mezitli Tarsus Toroslar',
  Sakarya: 'Adapazarı Arifiye Erenler Hendek',
  Tekirdağ: 'Çerkezköy Çorlu Ergene Süleymanpaşa',
}

export const provinces = provinceNames.map((name, index) => {
  const _id = String(index + 1).padStart(2, '0')
  // A district id is the province id and a two-digit position: Çankaya, second in Ankara (06),
  // gets 0602. A new district belongs at the end of its text, or the ids after it shift.
  const children = (districts[name]?.split(' ') ?? ['Merkez']).map((district, index) => ({
    _id: `${_id}${String(index + 1).padStart(2, '0')}`,
    name: district,
  }))
  return { _id, name, hcCode: `tr-${_id}`, countryId: '792', countryCode: '792', children }
})

/** Ids of a province and one of its districts by their names. */
export function findPlace(provinceName: string, districtName: string) {
  // Names must match exactly. An unknown province leaves both ids undefined; a district that isn't
  // in the given province leaves only its own undefined.
  const province = provinces.find(({ name }) => name === provinceName)
  const district = province?.children.find(({ name }) => name === districtName)
  return { provinceId: province?._id, districtId: district?._id }
}

/** Parts of the countries that addresses outside Turkey name, by their ISO 3166-2 codes. */
const states: Record<string, string> = {
  '276': 'DE-BE Berlin|DE-BY Bayern|DE-HH Hamburg|DE-NW Nordrhein-Westfalen|DE-SN Sachsen',
  '642': 'RO-B București|RO-BV Brașov|RO-CJ Cluj|RO-TM Timiș',
  '840':
    'US-CA California|US-IL Illinois|US-IN Indiana|US-MI Michigan|US-NY New York|US-OH Ohio|US-PA Pennsylvania|US-TX Texas|US-WI Wisconsin',
}

/**
 * Brings both sources into one shape. Provinces get ids such as TR-06, while hcCode is the same
 * code in small letters.
 */
export const subdivisions = [
  ...provinces.map(({ _id, name, hcCode, countryId }) => ({ _id: `TR-${_id}`, name, hcCode, countryId })),
  ...Object.entries(states).flatMap(([countryId, rows]) =>
    rows.split('|').map((row) => {
      // The code ends at the first space and the rest is the name, so "US-NY New York" gives US-NY
      // and New York.
      const [_id = '', ...name] = row.split(' ')
      return { _id, name: name.join(' '), hcCode: _id.toLowerCase(), countryId }
    }),
  ),
]

const references: Record<string, ReferenceList> = {
  countries,
  provinces,
  // Without a country in the path the whole list is returned.
  subdivisions: ({ rest: [country] }) =>
    country ? subdivisions.filter(({ countryId }) => countryId === country) : subdivisions,
  // Capitals don't matter: TR-06 and tr-06 find the same province. An unknown code gives
  // undefined.
  subdivision: ({ rest: [code] }) => subdivisions.find(({ hcCode }) => hcCode === code?.toLowerCase()),
  'subdivisions-level-2': provinces.flatMap(({ _id, hcCode, children }) =>
    children.map((district) => ({ ...district, parentId: `TR-${_id}`, hcCode })),
  ),
}

export default defineArea({ references })
