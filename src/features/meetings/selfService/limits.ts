/** The home page shows so many entries of each list. */
export const lastEntries = 3
/** Stands for all of them. */
export const allEntries = 100
