/** Reads a JSON file that is shipped with the client; `path` is relative to its pages. */
export async function readAssetFile<T>(path: string): Promise<T> {
  const answer = await fetch(path)
  if (!answer.ok) throw new Error(`${path}: ${answer.status}`)
  return (await answer.json()) as T
}
