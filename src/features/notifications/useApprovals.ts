/*
 * Reads the approval requests that notification rows refer to and builds the table buttons that
 * act on them. The rows' request ids feed the read, and its answer, with authorizations added,
 * determines which buttons a row offers. Approving, refusing and rolling back share one path: send
 * the decision, drop the request from the read data, then tell the caller.
 */
import { entityService, t, useRead } from '@/framework/anyScreen'
import { go } from '@/framework/router/router'
import { type ActionColumn, rowAction } from '@/framework/table/columns'
import { type CommandRequest, commandRequestService as service } from '@/features/tasks'
import { attempt } from '@/ui/attempt'
import { requestIdsOf, type UserNotification } from './notification'

async function readDecidable(ids: string[]): Promise<CommandRequest[]> {
  const requests = await entityService.queryList<CommandRequest>('command-request', { ids })
  // An empty answer skips the step that adds authorizations.
  return requests.length ? service.injectAuthorizations(requests) : []
}

/** Row buttons for the approval requests of notifications, where the user may decide them. */
export function useApprovals(
  rows: () => readonly UserNotification[],
  onDecided: (requestId: string) => void,
) {
  /** Also of rows that have gone: the others keep their buttons when one is decided. */
  const ids = new Set<string>()
  // The set only grows, so a row that disappears after its decision takes no id out of the query.
  // While no id has been seen the result is false instead of an empty list.
  const read = useRead(() => {
    for (const id of rows().flatMap(requestIdsOf)) ids.add(id)
    return ids.size > 0 && [...ids]
  }, readDecidable)

  // A notification may name several requests; the last match in the order of the answer wins.
  // Without an answer this gives undefined, and offers then returns false for the row.
  const requestOf = (row: UserNotification) =>
    read.data?.findLast(({ _id }) => requestIdsOf(row).includes(_id!))

  function offers(row: UserNotification, mark: string): boolean {
    const request = requestOf(row)
    const description = request && service.getCommandRequestDescriptionAndActionButtons(request)
    return !!description?.buttons.some((button) => button.mark === mark)
  }

  const decide = (send: (request: CommandRequest) => Promise<boolean>) => (row: UserNotification) =>
    attempt(async () => {
      const request = requestOf(row)
      // If send resolves to false, the request stays in the read data and the caller is not told,
      // so the row can still be decided.
      if (!request || !(await send(request))) return
      // Other notifications may be about the same request.
      read.data = read.data?.filter(({ _id }) => _id !== request._id)
      onDecided(request._id!)
    })

  const approve = decide((request) =>
    service.confirmAndApproveCommandRequest(request, t('COMMAND.REQUEST.APPROVED')),
  )
  const reject = decide(({ _id }) => service.rejectCommandRequest({ _id }, t('COMMAND.REQUEST.REJECTED')))
  const showDetail = (row: UserNotification) =>
    void go('command-request', { commandRequestId: requestOf(row)?._id })

  const buttons: ActionColumn<UserNotification>[] = [
    rowAction('ACTIONS.APPROVE', approve, { style: 'success', when: (row) => offers(row, 'btn-approve') }),
    rowAction('ACTIONS.REFUSE', reject, { style: 'danger', when: (row) => offers(row, 'btn-reject') }),
    rowAction('ACTIONS.ROLLBACK', decide(service.confirmAndRollBack), {
      when: (row) => offers(row, 'btn-rollback'),
    }),
    rowAction('ACTIONS.DETAIL', showDetail, { when: (row) => offers(row, 'btn-detail') }),
  ]
  return { read, buttons }
}
