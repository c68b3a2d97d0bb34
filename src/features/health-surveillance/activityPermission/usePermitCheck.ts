import type { Health } from '@/features/examinations'
import { NotSaved } from '@/framework/records/entityDetail'
import { openDialog } from '@/ui/dialogs/dialogs'
import type { ActivityPermission, PermitRequirement } from './activityPermission'

interface Question {
  missing(): ActivityPermission[]
  requirements(): ReadonlyMap<string, PermitRequirement[]>
  /** The user goes back to a permit that is missing. */
  returned(permit: ActivityPermission): void
}

/** Once all is stored, asks what becomes of an employee who lacks a permit that the work needs. */
export function usePermitCheck(health: Health, { missing, requirements, returned }: Question): void {
  const { record } = health
  const { order, name } = health.part('permitCheck')
  let isReturning = false

  async function check(): Promise<void> {
    isReturning = false
    const permits = missing()
    if (!permits.length || record.result === 'CHANGE_OF_DUTY' || record.result === 'CANNOTWORK') return
    const { default: dialog } = await import('./MissingPermits.vue')
    const answer = await openDialog<'CHANGE_OF_DUTY' | 'CANNOTWORK' | 'CONTINUE'>(dialog, {
      permits,
      requirements: requirements(),
    })
    if (!answer) {
      isReturning = true
      returned(permits[0]!)
      throw new NotSaved('The user goes back to the permits')
    }
    if (answer === 'CONTINUE') return
    health.decide(answer)
    await health.storeAgain()
  }
  health.screen.register({
    order,
    // Whoever goes back to the permits isn't told that something has failed.
    get name() {
      return isReturning ? '' : name
    },
    save: check,
  })
}
