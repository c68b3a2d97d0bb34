import { myalert } from '../messages/myalert'
import { t } from '../translate'

const fits = ({ name, type }: File, wanted: string): boolean => {
  if (wanted.startsWith('.')) return name.toLowerCase().endsWith(wanted.toLowerCase())
  return wanted.endsWith('/*') ? type.startsWith(wanted.slice(0, -1)) : type === wanted
}

/** What a file input with this `accept` would offer: a dropped or pasted file passes none. */
function acceptedFiles(files: readonly File[], accept = ''): File[] {
  const wanted = accept
    .split(',')
    .map((one) => one.trim())
    .filter(Boolean)
  const takesAll = !wanted.length || wanted.some((one) => one === '*' || one === '*/*')
  return files.filter((file) => takesAll || wanted.some((one) => fits(file, one)))
}

const mostNamed = 5

/** Names the files that were not taken, under the reason. */
export function tellLeftOut(kind: 'pop-warning' | 'pop-error', files: readonly File[], reason: string): void {
  const names = files.slice(0, mostNamed).map(({ name }) => name)
  if (files.length > mostNamed) names.push(`+${files.length - mostNamed}`)
  if (files.length) myalert(kind, reason, { title: names.join(', ') })
}

export interface WantedFiles {
  /** As that of a file input. */
  accept?: string
  multiple?: boolean
  /** Said of files of another kind, in place of the usual text. */
  otherKind?: string
}

/** Those of the chosen, dropped or pasted files that are wanted. It says which are not. */
export function takeFiles(files: Iterable<File>, { accept, multiple, otherKind }: WantedFiles): File[] {
  const all = [...files]
  const accepted = acceptedFiles(all, accept)
  const taken = multiple ? accepted : accepted.slice(0, 1)
  const isOther = (file: File) => !accepted.includes(file)
  tellLeftOut('pop-warning', all.filter(isOther), otherKind ?? t('UPLOAD.OTHER_KIND'))
  tellLeftOut('pop-warning', accepted.slice(taken.length), t('UPLOAD.ONLY_ONE'))
  return taken
}
