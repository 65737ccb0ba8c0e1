/** The bundle's other package, "hallMini", is the app's too. */
export const MINI_PACK = { bundle: 'hallMini', path: 'fui/miniHall' }
