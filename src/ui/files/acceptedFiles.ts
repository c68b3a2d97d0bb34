const fits = ({ name, type }: File, wanted: string): boolean => {
  if (wanted.startsWith('.')) return name.toLowerCase().endsWith(wanted.toLowerCase())
  return wanted.endsWith('/*') ? type.startsWith(wanted.slice(0, -1)) : type === wanted
}

/** What a file input with this `accept` would offer: a dropped or pasted file passes none. */
export function acceptedFiles(files: Iterable<File>, accept = ''): File[] {
  const wanted = accept
    .split(',')
    .map((one) => one.trim())
    .filter(Boolean)
  const takesAll = !wanted.length || wanted.some((one) => one === '*' || one === '*/*')
  return [...files].filter((file) => takesAll || wanted.some((one) => fits(file, one)))
}
