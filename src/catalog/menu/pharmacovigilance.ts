/*
 * Defines two independent top-level menu entries, one for drug products and adverse reactions and
 * one for literature scanning, each tied to its own module. List pages are reached by sref alone,
 * while the two creation pages take the id of the open company or drug from the menu context.
 */
import type { MenuEntry } from './menuEntry'

export const pharmacovigilance: MenuEntry = {
  label: 'MENU.PHARMACOVIGILANCE.PHARMACOVIGILANCE',
  icon: 'fa-capsules',
  module: 'PHARMACOVIGILANCE',
  subItems: [
    { label: 'MENU.PHARMACOVIGILANCE.PRODUCTS', sref: 'drugs', icon: 'fa-capsules' },
    { label: 'MENU.PHARMACOVIGILANCE.ADVERSES', sref: 'adverseReactions', icon: 'fa-triangle-exclamation' },
    {
      label: 'MENU.PHARMACOVIGILANCE.NEW_PRODUCT',
      sref: 'company.newDrug',
      // Passes the same parameters as companyPage would, but the testId has no space after
      // "companyId:", whereas companyPage puts one there. Switching to the helper would change the
      // id that tests look for.
      params: ({ company }) => ({ companyId: company?._id }),
      testId: 'menu-item-company.newDrug({companyId:export.company._id})',
      icon: 'fa-plus',
      permission: 'DRUG_CREATE',
    },
    {
      label: 'MENU.PHARMACOVIGILANCE.NEW_ADVERSE_REACTION',
      sref: 'drug.newAdverseReaction',
      // Hangs on the open drug, not the company: a drug with _id 'd1' gives { drugId: 'd1' }, and
      // with none open drugId is undefined.
      params: ({ drug }) => ({ drugId: drug?._id }),
      testId: 'menu-item-drug.newAdverseReaction({drugId:export.drug._id})',
      icon: 'fa-plus',
      module: 'PHARMACOVIGILANCE',
      permission: 'ADVERSE_CREATE',
    },
  ],
}

/**
 * Scan sessions and index sessions each ask for a list right on top of the module; the other
 * children add no condition of their own.
 */
export const literature: MenuEntry = {
  label: 'MENU.LITERATURE.LITERATURE',
  icon: 'fa-book-medical',
  module: 'LITERATURE_SCAN',
  subItems: [
    { label: 'MENU.LITERATURE.LITERATURE_SCANS', sref: 'literaturescans', icon: 'fa-magnifying-glass' },
    { label: 'MENU.LITERATURE.LITERATURE_SETS', sref: 'crawlBuckets', icon: 'fa-layer-group' },
    {
      label: 'MENU.LITERATURE.LITERATURE_SCAN_SESSIONS',
      sref: 'literaturescansessions',
      icon: 'fa-clock-rotate-left',
      permission: 'LITERATURESCANSESSION_LIST',
    },
    { label: 'MENU.LITERATURE.REPORTS', sref: 'literature-scan-reports', icon: 'fa-chart-column' },
    { label: 'MENU.LITERATURE.INDEX_RESOURCES', sref: 'crawlcontainers', icon: 'fa-database' },
    {
      label: 'MENU.LITERATURE.INDEX_SESSIONS',
      sref: 'crawlsessions',
      icon: 'fa-clock-rotate-left',
      permission: 'CRAWLRESULT_LIST',
    },
  ],
}
