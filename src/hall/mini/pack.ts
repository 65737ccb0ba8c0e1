/** The package with the screens of the mini-game's hall. The app uses the bundle's other package, "hallMini", too. */
export const MINI_PACK = { bundle: 'hallMini', path: 'fui/miniHall' }
