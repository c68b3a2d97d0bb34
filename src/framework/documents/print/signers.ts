import { shallowRef } from 'vue'
import type { JobAssignment } from '@/core/companies/job'
import { jobService } from '@/core/companies/jobService'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import type { EntityReference, ReferenceItem } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import { byName } from '@/framework/lists/byName'
import { myalert } from '@/ui/messages/myalert'
import { codeText, findText, t } from '@/ui/translate'

/** Who signs a printed document. */
export interface Signer {
  /** Missing for one that was typed in. */
  _id?: string
  name: string
  title?: string
}

export interface Signers {
  ordinary: Signer[]
  /** Those who approve it. */
  approval: Signer[]
}

interface Membership {
  groupableRef: EntityReference
  employeeGroup?: { name?: string }
  role?: string
}

/** Whose members approve documents. */
const approvingGroups = ['ISV', 'ISV_VEK']

/** As the server reads it: the ordinary signers first. */
export const signatureInfo = ({ ordinary, approval }: Signers, placement?: string): string | undefined => {
  const signatures = [
    ...ordinary.map(({ name, title }) => ({ name, title })),
    ...approval.map(({ name, title }) => ({ name, title, signerType: 'approval' })),
  ].filter(({ name }) => name.trim())
  return signatures.length ? JSON.stringify({ signatures, placement }) : undefined
}

/** Others are not named by their role in the service. */
const titledRoles = ['SAFETY_SPECIALIST', 'DOCTOR', 'HEALTH_SUPPORT', 'HEALTH_SUPPORT_WITH_EXAM']

function titleOf({ managingRole = '', userRef }: JobAssignment): string | undefined {
  const role = titledRoles.includes(managingRole) ? codeText(`BACKEND.ROLE.${managingRole}`) : undefined
  const number = viewer()?.getUser(userRef!._id)?.properties?.certificateNumber
  return number ? `${role ?? ''} (${t('SIGNATURE.CERTIFICATE', { number })})`.trim() : role
}

/** The professionals who work for the companies, each once. */
async function readProfessionals(companyIds: string[]): Promise<Signer[]> {
  if (!companyIds.length) return []
  const jobs = await jobService.query({ jobOwningEntityIds: companyIds })
  const assignments = jobs.flatMap(({ jobAssignments = [] }) => jobAssignments)
  const signers = assignments.flatMap((assignment) => {
    const { _id, name = '' } = assignment.userRef ?? {}
    return _id ? [[_id, { _id, name, title: titleOf(assignment) }] as const] : []
  })
  return byName([...new Map(signers).values()])
}

async function readGroups(): Promise<ReferenceItem[]> {
  const groups = await referenceService.getEmployeeGroups()
  const approving = groups.filter(({ _id }) => approvingGroups.includes(_id))
  return byName(
    approving.map((group) => ({ ...group, name: findText(`EMPLOYEE_GROUPS.${group._id}`) ?? group.name })),
  )
}

/** Memberships name their group in the server's language; `groupName` is what the user reads. */
function titleInGroup({ employeeGroup, role }: Membership, groupName = ''): string {
  if (!role) return ''
  const roleName = role === employeeGroup?.name ? groupName : (findText(`EMPLOYEE_GROUPS.${role}`) ?? role)
  return [...new Set([groupName, roleName])].filter(Boolean).join(' - ')
}

/** Who could sign for the companies. The professionals may be those of a few of them. */
export function useSignerChoices(
  companies: () => readonly EntityReference[],
  professionalsOf: () => readonly EntityReference[] = companies,
) {
  const idsOf = (references: readonly EntityReference[]) =>
    entityService.createIdArrayFromEntityArray([...references])
  const isWanted = shallowRef(false)
  const choices = useRead(
    () => isWanted.value && idsOf(professionalsOf()),
    async (ids) => {
      const [professionals, groups] = await Promise.all([readProfessionals(ids), readGroups()])
      return { professionals, groups }
    },
  )

  return {
    choices,
    /** Nothing is read before the first call. */
    readChoices(): void {
      if (isWanted.value) void choices.reload()
      isWanted.value = true
    },
    async membersOf(group: ReferenceItem): Promise<Signer[]> {
      const members = await entityService.queryList<Membership>('predefined-employee-group-membership', {
        groupIds: [group._id],
        companyIds: idsOf(companies()),
      })
      if (!members.length) myalert('pop-info', t('EMPLOYEE.GROUP.NO_MEMBERS_ASSIGNED_TO_GROUP'))
      return members.map((member) => {
        const { _id, name = '' } = member.groupableRef
        return { _id, name, title: titleInGroup(member, group.name) }
      })
    },
  }
}
