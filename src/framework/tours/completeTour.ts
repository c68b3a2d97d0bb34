import { myrest } from '@/core/http/myrest'
import { knownUser } from '@/core/page'
import type { Profile } from '@/core/session/sessionUser'

/** Notes for the user's next visits that a tour, or a video for beginners, has been seen. */
export async function completeTour(id: string): Promise<void> {
  const user = await knownUser()
  const { ok, data } = await myrest<Profile | null>({
    method: 'GET',
    root: 'tulan',
    segments: ['user', 'add-tour', id],
  })
  if (ok && data?.preferences) user.preferences = data.preferences
}
