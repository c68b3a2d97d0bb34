import type { ParamDef } from '@/framework/router/stateDef'

declare module '@/framework/router/stateDef' {
  interface RichParams {
    /** The list opens with what the user has made. */
    createdByUser?: boolean
  }
}

const ofThisPage: ParamDef = { value: null, inherit: false }

/** A link to a list says with these what it leads to; a figure leads to exactly what it has counted. */
export const listParams = {
  /** "CURRENT_YEAR" or "ALL", in place of how far back the list goes by itself. */
  durationScope: ofThisPage,
  createdByUser: ofThisPage,
  /** What its table is searched for. */
  searched: ofThisPage,
}
