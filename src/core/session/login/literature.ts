/** True in the client of the literature-scan edition. */
export const isLiterature = (): boolean => location.href.includes('literature-client')

/** Leaves for that edition's own sign-in page; `sessionEnded` makes it say why. */
export function goToLiteratureLogin(sessionEnded: boolean): void {
  const address = new URL(import.meta.env.VITE_LITERATURE_LOGIN as string, location.href)
  if (sessionEnded) address.searchParams.set('sessionEnded', 'true')
  location.assign(address)
}
