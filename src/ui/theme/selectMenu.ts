import { besideField } from './besideField'

/** For the list of a select: its input says that it has one, and the frame around that, which has no role, doesn't. */
export const selectMenu = {
  locationStrategy: besideField,
  activatorProps: {
    'aria-haspopup': null,
    'aria-expanded': null,
    'aria-controls': null,
    'aria-owns': null,
  },
}
