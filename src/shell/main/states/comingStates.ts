import type { StateDef } from '@/framework/router/stateDef'
import { coming } from '@/framework/states/coming'

/** Pages of features that aren't there yet, but that others lead to. */
export const comingStates: StateDef[] = [
  {
    name: 'home.velshare',
    url: 'velshare',
    component: coming,
    data: {
      pageHeader: { title: 'PAGE_HEADER.COCKPIT.TITLE' },
      hideHeaderSearch: true,
      coming: 'COMING.VELSHARE',
    },
  },
  {
    name: 'subcontractors',
    parent: 'list',
    url: '/subcontractors',
    component: coming,
    data: { pageHeader: { title: 'SUBCONTRACTOR.MULTIPLE_NAME' }, coming: 'COMING.SUBCONTRACTORS' },
  },
  {
    name: 'managing-entity.new-company-wizard-hse',
    url: '/wiz/new-company-hse',
    component: coming,
    data: { pageHeader: { title: 'COMPANY.NEW' }, coming: 'COMING.NEW_COMPANY' },
  },
  {
    name: 'new-company-wizard-pharma',
    parent: 'root',
    url: '/wiz/new-company-pharma',
    component: coming,
    data: { pageHeader: { title: 'COMPANY.NEW' }, coming: 'COMING.NEW_COMPANY' },
  },
  { name: 'company', parent: 'root', abstract: true, url: '/company/:companyId' },
  { name: 'company.list', abstract: true, url: '/list' },
  {
    name: 'company.list.ncrs',
    url: '/ncrs/:action',
    params: { action: { value: null, squash: true } },
    component: coming,
    data: { pageHeader: { title: 'NCR.MULTIPLE_NAME' }, coming: 'COMING.NCRS' },
  },
]
