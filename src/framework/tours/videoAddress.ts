const { VITE_HELP_VIDEO_HOST: host, VITE_HELP_VIDEO_PRIVACY_HOST: privacyHost } = import.meta.env

/**
 * What a frame loads to play a help video, with the player's settings; nothing where the path is no address of
 * a page.
 */
export function videoAddress(path: string, settings: Record<string, string>): string | undefined {
  if (!URL.canParse(path, location.href)) return undefined
  const address = new URL(path, location.href)
  if (!/^https?:$/.test(address.protocol)) return undefined
  for (const [name, value] of Object.entries(settings)) address.searchParams.set(name, value)
  return address.href
}

/** For a player within a page, which begins without cookies. */
export const getPath = ({ path }: { path: string }): string | undefined =>
  videoAddress(path.replace(`${host}/`, `${privacyHost}/`), { showinfo: '0', rel: '0' })
