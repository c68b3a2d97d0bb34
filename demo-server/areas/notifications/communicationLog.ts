/*
 * Seeds a log of 24 sample messages sent to users, one for each of the last 24 days, all at the
 * first site. Templates and recipients are taken in turn by index.
 */
import { defineArea, type SeedContext } from '../../areas.ts'
import { sampleEmail, userRef } from '../../seed/accounts.ts'
import { daysAgo } from '../../seed/random.ts'

const templates: [messageType: string, template: string, subject: string | undefined, message: string][] = [
  [
    'EMAIL',
    'Haftalık hatırlatma',
    'Bu haftanın işleri',
    'Bu hafta zamanı gelen muayene ve eğitimler ektedir.',
  ],
  ['SYSTEM_NOTIFICATION', 'Onay talebi', 'Onayınız isteniyor', 'Bir silme talebi kararınızı bekliyor.'],
  ['SMS', 'Muayene daveti', undefined, 'Periyodik muayeneniz için yarın sağlık birimine bekleniyorsunuz.'],
  ['EMAIL', 'Kaza bildirimi', 'Kaza bildirildi', 'Sorumlu olduğunuz işyerinde bir iş kazası kaydedildi.'],
]
const recipients = ['safety', 'doctor', 'admin']

function fill({ samples, sites: [site] }: SeedContext): void {
  for (let index = 0; index < 24; index++) {
    // Four templates and three recipients repeat at different lengths, so each of the twelve
    // pairings comes up twice in 24 entries. Changing either list to a length that shares a factor
    // with the other would lose pairings.
    const [messageType, name, subject, message] = templates[index % templates.length]!
    const recipient = recipients[index % recipients.length]!
    // Text messages go to a made-up number and name no recipient. The entries at index 4 and 14
    // are marked as not sent, one an e-mail and one a text message.
    samples.add('user-communication-log', site, {
      creationDate: daysAgo(index + 1),
      ...(messageType === 'SMS'
        ? { toAddress: `+90 555 010 ${1000 + index}` }
        : { recipientRef: userRef(recipient), toAddress: sampleEmail(recipient) }),
      templateDefRef: { _id: `template-${index % templates.length}`, name },
      messageType,
      sent: index % 10 !== 4,
      subject,
      message,
    })
  }
}

export default defineArea({ seeds: { communicationLog: { fill } } })
