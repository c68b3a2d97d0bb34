import { isRecord } from '@/core/http/calls'
import { entityService } from '@/core/records/entityService'
import { isSameContent, type Merged, mergeRecord } from '@/core/records/mergeRecord'
import { put } from '@/core/records/requests'
import { isLost } from '@/framework/records/lifeCycle/draft'
import { baseOf } from '@/framework/records/lifeCycle/keptEdit'
import { readLatest } from '@/framework/records/lifeCycle/laterRevision'
import { isQueuedAnswer } from '@/framework/records/lifeCycle/saving'
import type { FilledForm, FormTemplate } from '../tree/form'
import { decorate, storedFields } from '../tree/formHolder'
import { fieldsOf, withFields } from './formRecord'

/** Each answer by itself: the whole tree would be one field, which is another after any correction. */
const answersOf = (value: unknown, path = ''): [path: string, answer: unknown][] =>
  isRecord(value) || Array.isArray(value)
    ? Object.entries(value).flatMap(([name, inner]) =>
        answersOf(inner, `${path}${String(Object(inner).code ?? name)}.`),
      )
    : [[path, value]]

/** Whether the server has what was sent without an answer, a part of which others may have changed since. */
function hasArrived(known: FilledForm, sent: FilledForm, newest: FilledForm): boolean {
  if (isSameContent(mergeRecord(known, sent, newest).record, newest)) return true
  const [before, edited, now] = [known, sent, newest].map((form) => Object.fromEntries(answersOf(form)))
  return baseOf(now!, { before: before!, sent: [edited!] }) === edited
}

/** A form on the server. `known` is how it is there as far as the page knows: nothing before the first save. */
export function storedForm(known: { value?: FilledForm }) {
  let unanswered: { form: FilledForm; onStored(): void } | undefined

  return {
    /** The later revision, if somebody has made one. Nothing for a new form, and offline. */
    async readNewest(): Promise<FilledForm | undefined> {
      const form = known.value
      if (!form?._id) return undefined
      const newest = await readLatest('form', form, { wasRead: !isQueuedAnswer(form) })
      if (newest && unanswered && hasArrived(form, unanswered.form, newest)) {
        known.value = { ...form, ...unanswered.form }
        unanswered.onStored()
      }
      return newest
    },
    /** Lays what was edited here over what others have saved since. */
    merge(template: FormTemplate, edited: FilledForm, newest: FilledForm): Merged<FilledForm> {
      // Written as the open form writes it, so that only real changes differ.
      const rewritten = (filledForm: FilledForm): FilledForm => {
        const answers = storedFields(decorate(template, { filledForm }))
        return withFields({ ...filledForm, ...answers }, fieldsOf(filledForm, {}))
      }
      return mergeRecord(rewritten(known.value!), edited, rewritten(newest))
    },
    /** `onStored` comes with the answer, or once `readNewest` finds what was sent without one. */
    async store(form: FilledForm, onStored: () => void, asRevision?: boolean): Promise<void> {
      unanswered = { form, onStored }
      try {
        const answer = await (asRevision
          ? entityService.createRevision('form', form)
          : put<FilledForm>('form', { data: form }))
        known.value = { ...form, ...answer }
      } catch (failure) {
        if (!isLost(failure)) unanswered = undefined
        throw failure
      }
      unanswered = undefined
      onStored()
    },
  }
}
