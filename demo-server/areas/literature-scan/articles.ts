/*
 * Holds the articles that the demo's sources publish and joins them to the crawl results in the
 * store. `sampleArticles` counts as collected already and is seeded into the index, whereas
 * `newArticles` waits for a crawl to find it; `publishedArticles` is both together. A stored
 * result keeps no title or text, so `indexedArticles` looks these up by address, which makes the
 * `url` the link between the two sides. Ids come from names and keys, so other code can build the
 * same reference without a lookup.
 */
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { StoredRecord } from '../../records/store.ts'
import { daysAgo } from '../../seed/random.ts'

/** A crawl result as it is stored. */
export interface StoredArticle extends StoredRecord {
  url: string
  /**
   * True keeps the article out of `indexedArticles`, and so out of the scans, though the result
   * stays in the store.
   */
  initialCrawl: boolean
  /**
   * In milliseconds, on the same clock as `Date.now()`. It becomes `collectedAt` when the result
   * is read back as an article.
   */
  dateOfCrawl: number
  /**
   * An estimate in bytes, worked out from the length of the text.
   */
  contentLength: number
  /**
   * Set for PDF articles; those that came as XML have it false.
   */
  thumbnailPresent: boolean
  /**
   * When a container is removed, the results whose reference has its id are removed too.
   */
  crawlContainerRef: Reference
  /**
   * The name inside must be filled, because `indexedArticles` takes `resourceName` from it without
   * a check.
   */
  crawlResourceRef: Reference
  /**
   * The run that stored this result; marking or deleting by session goes by the id in here.
   */
  crawlSessionRef: Reference
}

/** An article that was collected from a source, as the keyword scans search it. */
export interface SampleArticle {
  /**
   * In the sample lists it is made from the article's key. In what `indexedArticles` returns, it
   * is the id of the stored result instead, and the two differ for anything a later crawl has
   * added.
   */
  id: string
  title: string
  /** Text by page, each a list of paragraphs. */
  pages: string[][]
  /**
   * Not part of a stored result, so it stays that of the published article even after
   * `indexedArticles` has replaced the container and the resource.
   */
  bucket: Reference
  container: Reference
  resource: Reference
  /** The source's name. */
  resourceName: string
  /**
   * Must be unique among the published articles: the lookup in `indexedArticles` keeps one article
   * per address, and a second with the same address would hide the first.
   */
  url: string
  /**
   * Compared with the file types that a source stores, and decides whether a result is marked as
   * having a thumbnail.
   */
  contentType: string
  /** A scan searches what was collected since the one before. */
  collectedAt: number
}

/**
 * Put before the short class name, so `refOf('CrawlBucket', …)` gets a type that ends in
 * `.definition.CrawlBucket`.
 */
const definition = 'com.halvestor.tulan.model.crawl.definition'

/** By its name, which is that of a sample. */
export const refOf = (type: string, name: string): Reference => ({
  type: `${definition}.${type}`,
  _id: namedRecordId(`${type} ${name}`),
  name,
})
/**
 * Gathers the fields that all articles of one source share, for `article` to spread. PDF is the
 * default type, so a source of another kind has to name its own.
 */
const source = (
  bucket: string,
  container: string,
  resourceName: string,
  contentType = 'application/pdf',
) => ({
  bucket: refOf('CrawlBucket', bucket),
  container: refOf('CrawlContainer', container),
  resource: refOf('HttpCrawlResource', resourceName),
  resourceName,
  contentType,
})

/**
 * This source and the next give the same bucket and container names, so their references carry
 * equal ids there and differ in the resource.
 */
const clinic = source('Ulusal dergiler', 'Tıp fakültesi dergileri', 'Anadolu Klinik Dergisi')
const emergency = source('Ulusal dergiler', 'Tıp fakültesi dergileri', 'Marmara Acil Tıp Dergisi')
const safety = source('Uluslararası dergiler', 'İlaç güvenliği dergileri', 'Northern Journal of Drug Safety')
/**
 * Container and resource have the same name here. `refOf` puts the type before the name when it
 * makes the id, so the two ids are made from different texts.
 */
const database = source('Uluslararası dergiler', 'Pubmed özetleri', 'Pubmed özetleri', 'text/xml')

/**
 * The id depends on the key alone: `rash` gives `namedRecordId('article rash')`. A title or an
 * address can therefore change freely, while a changed key gives the seeded crawl result another
 * id, and a repeated key would give two articles the same one.
 */
const article = (
  key: string,
  title: string,
  from: ReturnType<typeof source>,
  url: string,
  collectedAt: number,
  pages: string[][],
): SampleArticle => ({ ...from, id: namedRecordId(`article ${key}`), title, url, collectedAt, pages })

/** What the sample sources have given so far; the ids are those of the stored crawl results. */
export const sampleArticles: readonly SampleArticle[] = [
  article(
    'rash',
    'Parasetamol kullanımı sonrası gelişen yaygın makülopapüler döküntü: olgu sunumu',
    clinic,
    'https://anadoluklinik.example/2026/2/parasetamol-dokuntu.pdf',
    daysAgo(9),
    [
      [
        'Özet: Kırk iki yaşında kadın hasta, günde üç kez Fervanol 500 mg tablet kullanımının üçüncü gününde gövdeden başlayan yaygın döküntü ile başvurdu. İlaç kesildikten sonra döküntüler beş gün içinde geriledi.',
        'Giriş: Parasetamol, güvenlilik profili iyi bilinen bir analjeziktir. Cilt reaksiyonları seyrek bildirilmektedir.',
      ],
      [
        'Olgu: Hastanın özgeçmişinde ilaç alerjisi yoktu. Laboratuvar incelemesinde eozinofil oranı yüzde dokuz bulundu.',
        'Tartışma: Parasetamole bağlı döküntülerin çoğu ilk hafta içinde ortaya çıkar. Fervanol başlanan hastaların ilk günlerde cilt bulguları yönünden izlenmesi yararlı olabilir.',
      ],
    ],
  ),
  article(
    'liver',
    'Unintentional acetaminophen overdose in adults with low body weight',
    safety,
    'https://northern-drug-safety.example/articles/unintentional-overdose.pdf',
    daysAgo(16),
    [
      [
        'Background: Therapeutic doses of acetaminophen can exceed safe limits in adults who weigh less than 50 kg.',
        'Methods: We reviewed 118 admissions to four hospitals over six years.',
        'Results: Raised transaminases were found in 37 patients. Eleven of them had taken paracetamol and a cold remedy with the same substance at the same time.',
      ],
      ['Conclusion: Labels should name paracetamol in large print on every combined product.'],
    ],
  ),
  article(
    'kidney',
    'Çocuklarda ibuprofen sonrası akut böbrek hasarı: dört olgu',
    emergency,
    'https://marmara-acil.example/sayi-31/ibuprofen-bobrek.pdf',
    daysAgo(12),
    [
      [
        'Amaç: Ateş nedeniyle ibuprofen verilen çocuklarda gelişen akut böbrek hasarını değerlendirmek.',
        'Bulgular: Dört çocuğun üçünde belirgin sıvı kaybı vardı. İki çocuk Pedirelin şurup, biri İbrelin 400 mg film tablet kullanmıştı.',
      ],
      [
        'Sonuç: Kusması veya ishali olan çocuklarda ibuprofen öncesinde sıvı açığı giderilmelidir.',
        'Dört olgunun tümünde böbrek işlevleri bir hafta içinde düzeldi.',
      ],
    ],
  ),
  article(
    'asthma',
    'Ibuprofen and asthma exacerbation: a pooled analysis of nine trials',
    safety,
    'https://northern-drug-safety.example/articles/ibuprofen-asthma.pdf',
    daysAgo(20),
    [
      [
        'Objective: To estimate how often ibuprofen triggers an asthma exacerbation in adults.',
        'Results: Exacerbations occurred in 1.4 % of patients on ibuprofen and in 1.1 % of those on placebo.',
      ],
      ['Limitations: None of the trials included patients with nasal polyps.'],
    ],
  ),
  article(
    'anaphylaxis',
    'Amoksisilin sonrası gecikmiş anafilaksi',
    clinic,
    'https://anadoluklinik.example/2026/2/amoksisilin-anafilaksi.pdf',
    daysAgo(6),
    [
      [
        'Otuz bir yaşında erkek hasta, Amoksera 1000 mg tabletin ikinci dozundan dört saat sonra nefes darlığı ve yaygın ürtiker ile acil servise getirildi.',
        'Amoksisilin alerjisi deri testiyle doğrulandı. Hasta adrenalin tedavisine yanıt verdi ve ertesi gün taburcu edildi.',
      ],
    ],
  ),
  article(
    'drowsiness',
    'Cetirizine and reaction time in professional drivers: a crossover study',
    database,
    'https://articles.example/?pmid=38114207&format=xml',
    daysAgo(4),
    [
      [
        'Twenty-four drivers took cetirizine 10 mg or placebo on two days. Reaction time was 18 ms longer after cetirizine.',
        'Six drivers felt drowsy, two of them until the next morning.',
      ],
    ],
  ),
  article(
    'interaction',
    'Proton pump inhibitors and low magnesium: what the last ten years have shown',
    database,
    'https://articles.example/abstract/without-number',
    daysAgo(14),
    [
      [
        'Low magnesium was reported in 3.2 % of patients who took pantoprazole for more than a year.',
        'Levels returned to normal within two weeks after the proton pump inhibitor was stopped.',
      ],
    ],
  ),
  article(
    'gel',
    'Topikal diklofenak ile fotosensitivite: yaz aylarında artan başvurular',
    emergency,
    'https://marmara-acil.example/sayi-31/diklofenak-jel.pdf',
    daysAgo(11),
    [
      [
        'Flexoren jel uygulanan bölgede güneş sonrası su toplayan kızarıklık gelişen beş hasta bildirilmektedir.',
        'Diclofenac içeren jellerin kutusunda güneşten korunma uyarısı bulunmalıdır.',
      ],
    ],
  ),
  article(
    'pregnancy',
    'Gebelikte parasetamol: kadın doğum polikliniğinde bir yılın değerlendirmesi',
    clinic,
    'https://anadoluklinik.example/2026/2/gebelikte-parasetamol.pdf',
    daysAgo(13),
    [
      [
        'Polikliniğe başvuran 212 gebenin 96’sı ilk üç ayda Parasetamol kullanmıştı.',
        'Kullananlar ile kullanmayanlar arasında doğum ağırlığı yönünden fark bulunmadı.',
      ],
    ],
  ),
  article(
    'children',
    'Acil servise başvuran çocuklarda yanlış ilaç dozu: 64 başvurunun incelenmesi',
    emergency,
    'https://marmara-acil.example/sayi-31/yanlis-doz.pdf',
    daysAgo(8),
    [
      [
        'En sık yanlış doz verilen ilaç Parasetamol şurup oldu; 27 çocukta önerilenin iki katı verilmişti.',
        'İki çocukta karaciğer enzimleri yükseldi. Ölçekli kaşık yerine çay kaşığı kullanılması en sık nedendi.',
      ],
      ['Ailelere kullanım öncesinde ölçek gösterilmelidir. İbuprofen şurupta da benzer hatalar görüldü.'],
    ],
  ),
  article(
    'older',
    'Parasetamol ve varfarin birlikte kullanımında INR değişimi',
    clinic,
    'https://anadoluklinik.example/2026/1/parasetamol-varfarin.pdf',
    daysAgo(52),
    [
      [
        'Varfarin kullanan 46 hastada, günde iki gramdan fazla Parasetamol alımının ardından INR değerinde ortalama 0,6 artış görüldü.',
        'Fervanol kullanan yedi hastada doz ayarlaması gerekti.',
      ],
    ],
  ),
  article(
    'older trial',
    'Intravenous paracetamol after knee surgery: a randomised trial',
    safety,
    'https://northern-drug-safety.example/articles/knee-surgery.pdf',
    daysAgo(47),
    [
      [
        'Patients who were given paracetamol 1 g needed less morphine in the first 24 hours.',
        'Low blood pressure was seen in four of 90 patients during the infusion.',
      ],
    ],
  ),
]

/** What the sources have published since; the next crawl finds it. */
const newArticles: readonly SampleArticle[] = [
  article(
    'dizziness',
    'Setirizin kullanan yaşlı hastalarda baş dönmesi ve düşme',
    clinic,
    'https://anadoluklinik.example/2026/3/setirizin-dusme.pdf',
    0,
    [
      [
        'Altmış beş yaş üstü 74 hastanın dokuzu, Setrivia 10 mg tablete başladıktan sonraki ilk haftada baş dönmesi bildirdi.',
        'Üç hasta düştü; birinde el bileği kırığı saptandı. Cetirizine akşam alındığında yakınmalar azaldı.',
      ],
    ],
  ),
  article(
    'hearing',
    'Transient hearing loss after high doses of ibuprofen: two case reports',
    safety,
    'https://northern-drug-safety.example/articles/hearing-loss.pdf',
    0,
    [
      [
        'Two adults noticed hearing loss in both ears after taking ibuprofen 2400 mg a day for ten days.',
        'Hearing returned to normal within three weeks after ibuprofen had been stopped.',
      ],
    ],
  ),
]

/** All that the sources have published, whether it was collected or not. */
export const publishedArticles = [...sampleArticles, ...newArticles]

/**
 * What a scan searches: the articles in the user's index that aren't initial data. Their `id` is that of the
 * crawl result, and `container`, `resource` and `collectedAt` say how it was collected.
 */
export function indexedArticles(records: Records): SampleArticle[] {
  // Made from all published articles, not just the sample ones, so that results of a later crawl
  // find their text too.
  const byUrl = new Map(publishedArticles.map((one) => [one.url, one]))
  // `flatMap` filters and converts in one go: an empty list drops the result, a list of one keeps
  // it.
  return records.all<StoredArticle>('crawl-result').flatMap((result) => {
    const found = byUrl.get(result.url)
    // An address that no published article has is passed over without an error, since there would
    // be no title or pages to search.
    if (!found || result.initialCrawl) return []
    // Renames the stored fields to those of an article, so that the spread below can take them as
    // they are.
    const { _id: id, crawlContainerRef: container, crawlResourceRef: resource, dateOfCrawl } = result
    // The stored values come after the spread and so win over the sample's. This matters most for
    // `newArticles`, whose `collectedAt` is 0 in the list: once crawled, they carry the real time
    // of the crawl, and a scan that looks for what is new can see them.
    return [{ ...found, id, container, resource, resourceName: resource.name!, collectedAt: dateOfCrawl }]
  })
}
