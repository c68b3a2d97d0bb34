import { clock } from './clock'

/** Whoever knows the line and the server says here whether no other try will help, after this failure. */
export const files = { areGone: async (_failure?: unknown): Promise<boolean> => false }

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
      if (await files.areGone(failure)) throw failure
      await clock.wait(pause)
    }
  return load()
}
