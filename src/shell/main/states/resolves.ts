/*
 * Supplies states with a `durationScope` taken from the address, with a default where it is
 * missing.
 */
import type { StateDef } from '@/framework/router/stateDef'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** "CURRENT_YEAR" or "ALL". */
    durationScope: string
  }
}

/**
 * An address built from a missing value can carry the text "undefined", which counts as missing
 * too: "undefined" gives "CURRENT_YEAR", "ALL" stays "ALL".
 */
export const durationScope: StateDef['resolve'] = {
  durationScope: ({ params }) =>
    !params.durationScope || params.durationScope.includes('undefined')
      ? 'CURRENT_YEAR'
      : params.durationScope,
}
