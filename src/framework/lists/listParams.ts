import { go, useState } from '@/framework/router/router'
import type { ParamDef } from '@/framework/router/stateDef'

declare module '@/framework/router/stateDef' {
  interface RichParams {
    /** The list opens with what the user has made. */
    createdByUser?: boolean
  }
}

/** Links from there are about everything again, or about something else. */
export const ofThisPage: ParamDef = { value: null, inherit: false }

/** A link to a list says with these what it leads to; a figure leads to exactly what it has counted. */
export const listParams = {
  /** "CURRENT_YEAR" or "ALL", in place of how far back the list goes by itself. */
  durationScope: ofThisPage,
  createdByUser: ofThisPage,
  /** What its table is searched for. */
  searched: ofThisPage,
}

/** The companies whose records are shown: those of a region, a group or a province. Other links are about all. */
export const regionParams = {
  regionName: ofThisPage,
  regionCode: ofThisPage,
  /** As JSON. */
  companyQuery: ofThisPage,
}

/** The same page about the companies of all regions. */
export function showAllRegions(): Promise<boolean> {
  const { name, params } = useState()
  const none = Object.fromEntries(Object.keys(regionParams).map((param) => [param, null]))
  return go(name, { ...params, ...none }, { replace: true })
}
