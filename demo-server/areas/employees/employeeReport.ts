/*
 * Turns a list of employees into headline figures and charts by company, department and
 * occupation. Each chart point carries the query that selects its employees, and the same query
 * serves as its grouping key.
 */
import { defineArea } from '../../areas.ts'
import type { Point } from '../../records/reports.ts'
import type { Employee } from '../../seed/employees.ts'

type Group = Omit<Point, 'value'>

const mostPoints = 15

/**
 * Returns a list holding one chart or none, so that callers can spread it. Employees for whom
 * `groupOf` gives nothing are left out.
 */
function chart(name: string, employees: Employee[], groupOf: (employee: Employee) => Group | undefined) {
  const points = new Map<unknown, Point>()
  for (const employee of employees) {
    const group = groupOf(employee)
    if (!group) continue
    // Two departments with the same name but different ids stay separate points.
    const key = JSON.stringify(group.query)
    const point = points.get(key) ?? { ...group, value: { value: 0 } }
    point.value.value++
    points.set(key, point)
  }
  // Largest groups first; those beyond the fifteenth are dropped, not summed up.
  const value = [...points.values()].toSorted((a, b) => b.value.value - a.value.value).slice(0, mostPoints)
  // A single group would leave nothing to compare, so no chart is drawn.
  return value.length > 1 ? [{ name, comparable: false, value: [{ name, value }] }] : []
}

export default defineArea({
  reports: {
    EMPLOYEE({ list, groups }) {
      const employees = list as Employee[]
      const ages = employees.flatMap(({ age }) => age ?? [])
      // Without any known age this is 0 / 0, NaN, which is why the figure is added only when
      // `ages` has entries.
      const averageAge = Math.round(ages.reduce((sum, age) => sum + age, 0) / ages.length)
      const statValues = [
        { name: 'EMPLOYEE.MULTIPLE_NAME', value: employees.length },
        { name: 'EMPLOYEE.WOMEN', value: employees.filter(({ gender }) => gender === 'FEMALE').length },
        ...(ages.length ? [{ name: 'EMPLOYEE.AVERAGE_AGE', value: averageAge }] : []),
      ]
      // A comparison of companies is drawn by the general charts.
      if (groups.length) return { statValues }
      const aggregates = [
        ...chart('COMPANY.MULTIPLE_NAME', employees, ({ companyRef: { _id, name = '' } }) => ({
          name,
          query: { companyIds: [_id] },
        })),
        ...chart('DEPARTMENT.MULTIPLE_NAME', employees, ({ departmentRef: ref }) =>
          ref ? { name: ref.name ?? '', query: { departmentIds: [ref._id] } } : undefined,
        ),
        ...chart('FORMS.OCCUPATION', employees, ({ occupation: name }) =>
          name ? { name, query: { occupationExactList: [name] } } : undefined,
        ),
      ]
      return { statValues, aggregates }
    },
  },
})
