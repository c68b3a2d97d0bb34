export interface LanguageConstants {
  CURRENT_LANGUAGE: string
  CURRENT_LOCALE: string
}

let constants: LanguageConstants | undefined
let waiting: ((constants: LanguageConstants) => void)[] = []

/** The user's language, for calls that have to wait until it is known. */
export const sharedConstants = {
  setConstants(language: string, locale: string): void {
    constants = { CURRENT_LANGUAGE: language, CURRENT_LOCALE: locale }
    for (const resolve of waiting) resolve(constants)
    waiting = []
  },
  getConstants: (): Promise<LanguageConstants> =>
    constants ? Promise.resolve(constants) : new Promise((resolve) => waiting.push(resolve)),
}
