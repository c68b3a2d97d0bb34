import type { RecordAddress } from '@/catalog'
import { entityService } from '@/core/records/entityService'
import type { EntityReference } from '@/core/records/types'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import type { StateDef } from '@/framework/router/stateDef'
import { aliasState } from '@/framework/states/redirects'

interface EmployeeRecord {
  _class?: string
  name?: string
  employeeRef?: EntityReference
}

/** A link to a record whose page stands below that of its employee. */
export function employeeRecordLink(path: string): RendererKind<string | undefined, EmployeeRecord> {
  const link = recordLink<EmployeeRecord>({
    address: (id, { employeeRef }) => ['employee', employeeRef?._id ?? '', path, id],
  })
  // A cell may hold the whole record in place of its id.
  return (value, type, row, binding) =>
    link(
      value,
      type,
      (value as EmployeeRecord | undefined)?._class ? (value as EmployeeRecord) : row,
      binding,
    )
}

/** Opens such a record by its id alone, which is all that a reference to it says. */
export const openByIdAlone = (
  path: string,
  address: RecordAddress,
  page: { state: string; idParam: string },
): StateDef =>
  aliasState({
    name: path,
    parent: 'root',
    url: `/${path}/:recordId`,
    async redirectTo(transition) {
      const { recordId } = transition.params()
      const { employeeRef } = await entityService.queryById<EmployeeRecord>(address, String(recordId))
      return { state: page.state, params: { employeeId: employeeRef?._id, [page.idParam]: recordId } }
    },
  })
