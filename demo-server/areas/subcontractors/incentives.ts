/*
 * Adds sample rewards and punishments, and sets the rules for incentives that concern
 * subcontractors. Sites get incentives for their own employees, while fines go to firms with a job
 * in progress. Two filters tell the kinds apart by `subcontractorRelated`, and the default for new
 * records uses the same flag to choose the owner.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { Refusal } from '../../refusal.ts'
import { at } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

type Given = [name: string, description: string, result: string]

/**
 * The inner keys are stored as `incentiveType`, so they are values of the records and not mere
 * labels.
 */
const texts: Record<Site['language'], { REWARD: Given[]; PUNISHMENT: Given[] }> = {
  tr: {
    REWARD: [
      [
        'Ayın ramak kala bildirimi',
        'Raf sistemindeki eğilmeyi fark edip alanı kapattı.',
        '1.000 TL hediye kartı',
      ],
      ['Acil durum ekibinde özverili çalışma', 'Tatbikatta tahliyeyi planlanan süreden önce tamamladı.', ''],
    ],
    PUNISHMENT: [
      [
        'Kişisel koruyucu donanım kullanmama',
        'Uyarıya rağmen taşlama tezgâhında gözlük takmadı.',
        'Yazılı uyarı',
      ],
    ],
  },
  en: {
    REWARD: [
      ['Near miss of the month', 'Noticed a bent rack upright and closed off the aisle.', '50 EUR voucher'],
    ],
    PUNISHMENT: [
      ['Safety guard removed', 'Ran the press with its guard open after a warning.', 'Written warning'],
    ],
  },
}

/**
 * Each fine goes to the job in progress at the same index, so there must be at least as many such
 * jobs as entries here.
 */
const fines: Given[] = [
  ['Yüksekte kemersiz çalışma', 'İki çalışan iskelede emniyet kemeri takmadan çalışıyordu.', '15.000 TL'],
  ['İş izni alınmadan sıcak çalışma', 'Kaynak işine sıcak iş izni açılmadan başlandı.', '20.000 TL'],
]

function addIncentives(samples: Samples, site: Site): void {
  // Sites with fewer than 40 employees get no incentives.
  if (site.employees.length < 40) return
  for (const [incentiveType, given] of Object.entries(texts[site.language]))
    for (const [name, description, result] of given) {
      // Drawn anew for every text, so the incentives of a site can fall to different people.
      const employee = site.employeeOf()
      const occuranceDate = at(site.chance.number(5, 200), 10)
      // `result` is spread in only when it has text; otherwise the record lacks the field.
      samples.of('incentive', site, {
        name,
        incentiveType,
        description,
        ...(result && { result }),
        occuranceDate,
        employeeRef: refTo('employee', employee),
        departmentRef: employee.departmentRef,
        stemmingEntityRefs: [],
        creationDate: occuranceDate,
      })
    }
}

/** Two firms that were fined for what happened on one of their jobs. */
function addFines(samples: Samples, provider: Site): void {
  const jobs = samples.all('subcontractor-job').filter(({ jobState }) => jobState === 'IN_PROGRESS')
  for (const [index, [name, description, result]] of fines.entries()) {
    const job = jobs[index]!
    // The index spreads the fines out: the first argument is 4 for the first and 13 for the
    // second.
    const occuranceDate = at(4 + index * 9, 15)
    // Refers to a firm and its job where `addIncentives` refers to an employee, and sets the flag
    // that the filters below look at.
    samples.add('incentive', provider, {
      name,
      incentiveType: 'PUNISHMENT',
      description,
      result,
      occuranceDate,
      subcontractorRelated: true,
      subcontractorRef: job.subcontractorRef,
      subcontractorJobRef: refTo('subcontractor-job', job),
      stemmingEntityRefs: [],
      creationDate: occuranceDate,
      createdByRef: provider.safety,
    })
  }
}

export default defineArea({
  filters: {
    incentive: {
      // A filter that is sent as false lets everything pass, rather than asking for the opposite.
      excludeSubcontractorRelated: (wanted, { subcontractorRelated }) => !wanted || !subcontractorRelated,
      onlySubcontractorRelated: (wanted, { subcontractorRelated }) => !wanted || !!subcontractorRelated,
    },
  },
  defaults: {
    // An incentive for a firm belongs to the firm's owner, whatever the sender's own is. Others
    // get no defaults from here.
    incentive({ subcontractorRelated, subcontractorRef }, records) {
      if (!subcontractorRelated) return {}
      const firmId = (subcontractorRef as Reference | undefined)?._id
      // Without a firm there is no owner to take over, so the request is refused.
      if (!firmId) throw new Refusal(400, 'MALFORMED_REQUEST')
      return { ownerId: records.get('subcontractor', firmId).ownerId }
    },
  },
  seeds: {
    incentives: {
      after: ['subcontractors'],
      // Waits for the subcontractor samples, because the fines need their jobs. Fines are added
      // for the first site only.
      fill({ samples, sites }) {
        for (const site of sites) addIncentives(samples, site)
        addFines(samples, sites[0])
      },
    },
  },
})
