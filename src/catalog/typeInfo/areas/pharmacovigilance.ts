/*
 * Gives each record type of the drug safety area its icon, link style and, where it has them, a
 * page address and a translation key. Types are keyed by short code or by full class name,
 * whichever a record may carry. Aliases lead further class names to one of these entries, so an
 * alias target has to be a key of the value map.
 */
import type { TypeInfoTable } from '../typeInfoEntry'

/**
 * An entry without href, such as PHARMAPATIENT, has no page to link to. PHARMADRUG and the Drug
 * class hold equal entries instead of an alias, so a change to one has to be repeated in the
 * other. The "${id}" in the LowLevelTerm address sits in ordinary quotes: it stays in the string
 * as text and is not filled in here. Through the aliases, an AdverseReactionStateTransitionDto is
 * shown as ADVERSEREACTION, with the fa-heartbeat icon.
 */
export const pharmacovigilance: TypeInfoTable = {
  valueMap: {
    PHARMACOMPANY: {
      href: 'company',
      icon: 'fa-building',
      clazz: 'text-success',
      name: 'SEARCH.GROUP.COMPANY',
    },
    PHARMADRUG: { href: 'drug', icon: 'fa-flask', clazz: 'text-primary', name: 'PRODUCT' },
    PHARMAINSTIT: { icon: 'fa-hospital-o', clazz: 'text-success' },
    'com.halvestor.tulan.model.crawl.definition.CrawlBucket': {
      href: 'crawl-bucket',
      icon: 'fa-search',
      clazz: 'text-info',
      name: 'SUMMARY.GROUPS.CRAWL_BUCKET.NAME',
    },
    CRAWL_SESSION: { href: 'crawl-session', icon: 'fa-search', clazz: 'text-info' },
    'com.halvestor.tulan.model.crawl.definition.HttpCrawlResource': {
      href: 'crawl-resource',
      icon: 'fa-search',
      clazz: 'text-info',
    },
    PRESCRIPTIONDOCTOR: { icon: 'fa-user', clazz: 'text-warning' },
    PHARMAPRESCRIPTION: { href: 'prescription', icon: 'fa-file-prescription', clazz: 'text-success' },
    PHARMAPATIENT: { icon: 'fa-wheelchair', clazz: 'text-danger' },
    'com.halvestor.tulan.model.pharma.drug.Drug': {
      href: 'drug',
      icon: 'fa-flask',
      clazz: 'text-primary',
      name: 'PRODUCT',
    },
    ADVERSEREACTION: {
      href: 'adverse-reaction',
      icon: 'fa-heartbeat',
      clazz: 'text-danger',
      name: 'PAGE_HEADER.ADVERSE_REACTION.TITLE',
    },
    SYSTEMMAINFILE: { icon: 'fa-file', clazz: 'text-primary' },
    PERIODIC_REPORT: { icon: 'fa-file', clazz: 'text-warning' },
    'com.halvestor.tulan.model.meddra.LowLevelTerm': {
      href: 'list/adverse-reactions?LLT=${id}',
      icon: 'fa-map',
      clazz: 'text-primary',
      name: 'LIST.REACTION.MEDDRA',
    },
  },
  keyMap: {
    'com.halvestor.tulan.model.crawl.definition.TurkiyeKlinikleriHttpCrawlResource':
      'com.halvestor.tulan.model.crawl.definition.HttpCrawlResource',
    'com.halvestor.tulan.model.crawl.definition.DicleMedHttpCrawlResource':
      'com.halvestor.tulan.model.crawl.definition.HttpCrawlResource',
    'com.halvestor.tulan.model.crawl.definition.UserFtpdCrawlResource':
      'com.halvestor.tulan.model.crawl.definition.HttpCrawlResource',
    'com.halvestor.tulan.model.pharma.adverse.AdverseReaction': 'ADVERSEREACTION',
    'com.halvestor.tulan.rest.dto.AdverseReactionStateTransitionDto': 'ADVERSEREACTION',
  },
}
