import { reactive } from 'vue'
import { get, post } from '@/core/records/requests'
import type { EntityQuery } from '@/core/records/types'
import { type Stat, type StatsOptions, statService } from './statService'

export interface Figure {
  count?: number | string
  /** The whole that a "ratio" is a part of. */
  total?: number
}

export interface ShownStat extends Stat {
  /** Missing while it is on its way, null when it can't be had. */
  figure?: Figure | null
}

/** For a figure that the user may not see. */
export function leaveOut(stats: ShownStat[], stat: ShownStat): void {
  const place = stats.indexOf(stat)
  if (place >= 0) stats.splice(place, 1)
}

/**
 * The tiles of a page, each with its figure as soon as that has arrived; a refused one leaves. A figure without
 * a count path starts at zero and is the page's to fill. With a company query the figures are about those companies.
 * @example
 * const stats = useStats({ context: 'DASHBOARD', durationScope: 'CURRENT_YEAR' })
 */
export function useStats(options: StatsOptions, companyQuery?: EntityQuery): ShownStat[] {
  const stats: ShownStat[] = reactive(statService.getStats(options))

  async function read(stat: ShownStat): Promise<void> {
    const path = `stats/${stat.countPath}`
    const params = stat.countParams
    const answer = companyQuery
      ? post<Figure>(path, { params, data: companyQuery })
      : get<Figure>(path, { params })
    try {
      stat.figure = await answer
    } catch (failure) {
      if (Object(failure).status === 403) leaveOut(stats, stat)
      else stat.figure = null
    }
  }

  for (const stat of stats)
    if (stat.countPath) void read(stat)
    else stat.figure = { count: 0 }
  return stats
}
