/** True in the client of the literature-scan edition. */
export const isLiterature = (): boolean => location.href.includes('literature-client')

/** That edition has a sign-in page of its own. */
export const literatureLogin = (): URL =>
  new URL(import.meta.env.VITE_LITERATURE_LOGIN as string, location.href)

/** `sessionEnded` makes the page say why. */
export function goToLiteratureLogin(sessionEnded: boolean): void {
  const address = literatureLogin()
  if (sessionEnded) address.searchParams.set('sessionEnded', 'true')
  location.assign(address)
}
