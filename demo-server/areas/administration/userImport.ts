/*
 * Imports users from a workbook in two requests. The first reads the sheet by the client's column
 * configuration and returns ready users along with faults by cell, storing nothing. The second
 * takes the list of users back, adds them through `addUser`, which checks each again, and then
 * sends the passwords. Between the two the server keeps no state.
 */
import { isEmptyCell, lettersOf } from '../../../src/framework/imports/workbook/cells.ts'
import { readWorkbook } from '../../../src/framework/imports/workbook/workbook.ts'
import type { Tenant } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import { Refusal } from '../../refusal.ts'
import {
  addUser,
  isEmail,
  ownerOfEmail,
  permittedRoleIds,
  sendFirstPassword,
  type SentUser,
} from './userAccounts.ts'

/**
 * How one column of the sheet is read, as sent by the client.
 */
interface Column {
  /**
   * The key under which the cell's text is kept, and what selects the special checks in `faultOf`.
   */
  fieldName: string
  name: string
  /**
   * Counted from zero; it indexes the cells of a row.
   */
  index: number
  /** Absent where a cell may not be empty. */
  disabled?: boolean
  /**
   * From a role's id to the text that stands for it in the sheet. Having this at all makes the
   * column a role column.
   */
  valueMappings?: Record<string, string>
  /** Of the working time: how many of the column's units make an hour. */
  value?: number
}

/**
 * The row indexes count from zero and the end is included; a negative end means to the last row.
 * Just the first of `sheets` is read.
 */
interface Configuration {
  fields: Column[]
  sheets: number[]
  dataStartIndex: number
  dataEndIndex: number
}

/**
 * The order matters: the route picks a message by index, 0 for Turkish and 1 for everything else.
 */
type Message = [tr: string, en: string]

/**
 * Looks the mapping up backwards, from text to id. The match is exact, including letter case, and
 * the first id wins if two share a text.
 */
const roleOf = ({ valueMappings = {} }: Column, text: string) =>
  Object.keys(valueMappings).find((id) => valueMappings[id] === text)

/**
 * Finds at most one fault in a cell, as a pair of messages, or undefined.
 */
function faultOf(
  column: Column,
  text: string,
  known: { roleIds: string[]; isTaken(email: string): boolean },
) {
  const { fieldName, name, disabled, valueMappings } = column
  // Rows are in order of precedence: a malformed address is reported as such before anyone asks
  // whether it is taken. The time test is negated so that text which isn't a number, giving NaN,
  // fails too. An empty cell is a fault only if `disabled` is undefined; even `false` allows it.
  const faults: [boolean, Message][] = text
    ? [
        [fieldName === 'email' && !isEmail(text), ['E-posta adresi geçersiz.', 'This is no e-mail address.']],
        [
          fieldName === 'email' && known.isTaken(text),
          ['Bu e-posta adresi zaten kullanılıyor.', 'This e-mail address is in use already.'],
        ],
        [
          fieldName === 'uniqueName' && !/^\d{11}$/.test(text),
          ['TC kimlik no 11 haneli olmalıdır.', 'An identity number has 11 digits.'],
        ],
        [
          fieldName === 'dedicationMinutes' && !(Number(text) > 0),
          ['Süre sıfırdan büyük bir sayı olmalıdır.', 'The time has to be a number above zero.'],
        ],
        [
          !!valueMappings && !known.roleIds.includes(roleOf(column, text) ?? '?'),
          [`“${text}” kurumunuzun bir rolü değil.`, `“${text}” is no role of your organisation.`],
        ],
      ]
    : [[disabled === undefined, [`${name} boş bırakılamaz.`, `${name} can't be empty.`]]]
  return faults.find(([isPresent]) => isPresent)?.[1]
}

/**
 * Expects texts without faults. The result has the shape that `addUser` takes.
 */
function userOf(columns: Column[], texts: Record<string, string>, tenant: Tenant): SentUser {
  const { name, surname, uniqueName, email, cellphone, certificateNumber, dedicationMinutes } = texts
  // Several columns may each give a role. Columns without a mapping, or with an empty cell, add
  // none.
  const roleIds = columns.flatMap((column) => roleOf(column, texts[column.fieldName]!) ?? [])
  // Without a value, or with zero, the column is taken to be in minutes.
  const perHour = columns.find(({ fieldName }) => fieldName === 'dedicationMinutes')?.value || 60
  // 600 at 60 per hour makes 10 hours a month, stored as 2.5 hours a week and 600 minutes a month.
  // A missing column gives NaN and an empty cell gives 0; both count as false below and mean full
  // time.
  const hours = Number(dedicationMinutes) / perHour
  return {
    _class: '.ManagingUser',
    ownerIds: [tenant._id],
    languageId: tenant.languageId,
    account: { givenName: name, surname, email, phone: cellphone },
    uniqueName,
    cellPhone: cellphone,
    managingRoles: [...new Set([...roleIds, tenant.defaultUserRole._id])],
    properties: { tckimlik: uniqueName, ...(certificateNumber && { certificateNumber }) },
    workDedication: hours
      ? { _class: '.PartTimeWorkDedication', totalHoursPerWeek: hours / 4, totalMinutesPerMonth: hours * 60 }
      : { _class: '.FullTimeWorkDedication' },
  }
}

export default defineArea({
  routes(app, services) {
    const { store } = services

    app.post('/tulan/user/user-import-populate', async (c) => {
      const { records, user } = c.var
      records.demand('USER_CREATE')
      const form = await c.req.formData()
      const file = form.get('users')
      const conf = JSON.parse(String(form.get('conf'))) as Configuration
      if (!(file instanceof File) || !Array.isArray(conf?.fields)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // A missing first entry stands for the first sheet.
      const [sheet = 0] = conf.sheets
      const { sheets, rows, ...read } = readWorkbook(new Uint8Array(await file.arrayBuffer()), sheet)
      const tenant = store.get<Tenant>('managing-entity', user.ownerIds[0]!)!
      const objects: SentUser[] = []
      const errors: object[] = []
      const known = {
        roleIds: permittedRoleIds(store, user),
        // Looks among the rows accepted so far as well as in the store, so the second of two rows
        // with one address is faulted. A row that was itself rejected doesn't claim its address.
        isTaken: (email: string) =>
          !!ownerOfEmail(store, email) ||
          objects.some(({ account }) => account!.email!.toLowerCase() === email.toLowerCase()),
      }
      // Turns the included end into an excluded one: 9 becomes 10, and -1 becomes the number of
      // rows.
      const end = conf.dataEndIndex < 0 ? rows.length : conf.dataEndIndex + 1
      for (let row = conf.dataStartIndex; row < end; row++) {
        const cells = rows[row] ?? []
        // Blank rows are skipped without faults. Rows past the end of the sheet count as blank,
        // because they read as an empty list.
        if (cells.every(isEmptyCell)) continue
        // Missing cells become empty text, so every configured field has a string and `faultOf`
        // needs no check for null.
        const texts = Object.fromEntries(
          conf.fields.map(({ fieldName, index }) => [fieldName, String(cells[index] ?? '').trim()]),
        )
        const faults = conf.fields.flatMap((column) => {
          const fault = faultOf(column, texts[column.fieldName]!, known)
          if (!fault) return []
          // The row is reported counting from one, as a spreadsheet shows it; the cell index stays
          // counted from zero, with the column's letters beside it.
          return {
            _class: '.UserPresentedExcelImportCellException',
            sheetName: sheets.find(({ index }) => index === read.sheet)?.name,
            cellIndex: column.index,
            cellLetter: lettersOf(column.index),
            rowIndex: row + 1,
            message: fault[user.languageId.toLowerCase() === 'tr' ? 0 : 1],
          }
        })
        errors.push(...faults)
        // A row with any fault gives no user, but the loop goes on, so one upload reports the
        // faults of all rows.
        if (!faults.length) objects.push(userOf(conf.fields, texts, tenant))
      }
      return c.json({ objects, errors })
    })

    app.post('/tulan/user/user-import-complete', async (c) => {
      const { records } = c.var
      // The list comes from the client and needn't match what the first request returned, which is
      // why `addUser` demands the right and checks every user anew.
      const sent = await c.req.json<SentUser[]>()
      if (!Array.isArray(sent)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Passwords wait until the whole list has been added: if `addUser` refuses one user, no
      // message has gone out for the others.
      const users = records.together(() => sent.map((one) => addUser(store, records, one)))
      await Promise.all(users.map((user) => sendFirstPassword(services, user)))
      return c.json(users)
    })
  },
})
