import { clock } from './clock'

/** Whoever knows the line and the server says here whether another try can help. */
export const files = {
  /** Awaited after a failure, before the next try. */
  lookFor: async (_failure: unknown): Promise<void> => {},
  areGone: (): boolean => false,
}

const pauses = [500, 1000, 2000]

/**
 * Loads a file of the client, and tries again where the line was gone for a moment.
 *
 * @example const { default: dialog } = await loadFile(() => import('./CostDialog.vue'))
 */
export async function loadFile<Exports>(load: () => Promise<Exports>): Promise<Exports> {
  for (const pause of pauses)
    try {
      return await load()
    } catch (failure) {
      await files.lookFor(failure)
      if (files.areGone()) throw failure
      await clock.wait(pause)
    }
  return load()
}
