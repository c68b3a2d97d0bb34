/*
 * Fills the meeting area with samples: two agenda templates for the first site and, for each site,
 * further committee seats and agenda items in different states. The agenda seed first completes
 * the committee, then looks for an upcoming meeting and hangs its items on the meetings and
 * findings already stored. It reads those records through samples.ofSite, so the seeds it names in
 * after have to run before it.
 */
import { defineArea } from '../../areas.ts'
import { userRef } from '../../seed/accounts.ts'
import { at } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { rowsOf } from '../../seed/table.ts'

const agendaItem = 'com.halvestor.tulan.model.meeting.MeetingAgendaItem'

/** The employer's and the employees' representatives sit in the committee, and the specialist keeps its minutes. */
function completeCommittee(samples: Samples, site: Site): void {
  const seats = samples.ofSite('predefined-employee-group-membership', site)
  // An existing seat supplies the employeeGroup for the new ones. A site without one has no
  // committee to complete and is left alone.
  const member = seats.find(({ groupId }) => groupId === 'ISG')
  if (!member) return
  // The representatives are found through their seats in other groups; the first seat of a group
  // decides who it is.
  const personOf = (group: string) => seats.find(({ groupId }) => groupId === group)?.groupableRef
  for (const [groupableRef, role] of [
    [personOf('ISV_VEK'), 'CHAIR'],
    [personOf('CALTEM'), 'REPRESENTATIVE'],
    [site.safety, 'SECRETARY'],
  ])
    samples.of('predefined-employee-group-membership', site, {
      companyRefs: [site.companyRef],
      groupId: 'ISG',
      employeeGroup: member.employeeGroup,
      groupableRef,
      role,
      creationDate: at(380),
    })
}

/** What committees deal with again and again, as name and description. */
const usualItems = rowsOf(`
  Önceki kararların durumu | Süresi dolan kararlar ve sorumluları
  İş kazası ve ramak kala olaylar | Son toplantıdan bu yana olanlar ve alınan önlemler
  Sahadaki uygunsuzluklar | Açık uygunsuzluklar ve terminleri
  Eğitim ve sağlık gözetimi | Süresi dolan eğitimler ve muayeneler`)

export default defineArea({
  seeds: {
    agendaTemplates: {
      fill({ samples, sites }) {
        // The number is how many of the usual items a template takes from the top: 4 takes the
        // whole list, 2 only past decisions and accidents.
        for (const [name, length] of [
          ['Olağan kurul toplantısı', 4],
          ['Kaza sonrası olağanüstü toplantı', 2],
        ] as const)
          samples.add('user-saved-info-template', sites[0], {
            _class: 'com.halvestor.tulan.model.template.meeting.CustomMeetingAgendaItemsTemplate',
            name,
            agendaItems: usualItems
              .slice(0, length)
              .map(([item, description]) => ({ name: item, description })),
            createdByRef: userRef('admin'),
            creationDate: at(120),
          })
      },
    },
    agendas: {
      after: ['cooperation', 'incidents'],
      fill({ samples, sites }) {
        for (const site of sites) {
          // Comes before the check for an upcoming meeting, so a site with nothing planned still
          // gets its seats.
          completeCommittee(samples, site)
          const meetings = samples.ofSite('meeting', site)
          const coming = meetings.find(({ dueDate }) => Number(dueDate) > Date.now())
          // Also guarantees that meetings is not empty, which the meetings[0]! below relies on.
          if (!coming) continue
          // Fields are spread last, so the standing item can replace the creation date.
          const item = (fields: Record<string, unknown>) =>
            samples.of('meeting-content-item', site, {
              _class: agendaItem,
              companyRefs: [site.companyRef],
              creationDate: at(4),
              ...fields,
            })
          // A standing item is tied to every meeting of the site, past and coming, and is dated
          // like the first one in the list. It therefore appears on each printed agenda, and the
          // conclude route refuses it.
          item({
            name: 'İş kazaları ve ramak kala olayların gözden geçirilmesi',
            description: 'Son toplantıdan bu yana olan olaylar ve alınan önlemler',
            state: 'STANDING',
            stemmingEntityRefs: [refTo('meeting', meetings[0]!)],
            relatedMeetingRefs: meetings.map((meeting) => refTo('meeting', meeting)),
            creationDate: meetings[0]!.creationDate,
          })
          // Nobody had time for it at the last meeting.
          const last = meetings.findLast(({ dueDate }) => Number(dueDate) < Date.now())
          // With no related meeting the item is on no agenda, the condition in which the unattend
          // route leaves an item taken off its only meeting. It still points to the meeting it
          // stems from.
          if (last)
            item({
              name: 'Forklift ve yaya yollarının ayrılması',
              description: 'Depo girişinde yaya yolu çizgileri ve bariyer önerisi',
              state: 'UNDEFINED',
              stemmingEntityRefs: [refTo('meeting', last)],
              relatedMeetingRefs: [],
            })
          // The finding must have a name, because the item's own name is put together from it.
          const finding = samples
            .ofSite('non-conformity', site)
            .find(({ state, name }) => state === 'Open' && name)
          // The name joins both parts with a colon, so a finding 'N-7' called 'Open edge' becomes
          // 'N-7:Open edge'. Like the postponed item it waits without a meeting.
          if (finding)
            item({
              name: `${String(finding.uniqueName)}:${String(finding.name)}`,
              description: finding.description ?? finding.name,
              state: 'TODISCUSS',
              stemmingEntityRefs: [refTo('non-conformity', finding)],
              relatedMeetingRefs: [],
            })
        }
      },
    },
  },
})
