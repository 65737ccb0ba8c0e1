/**
 * The package "miniHall", which holds the screens of the mini-game's hall. The app uses only the other package of this
 * bundle, "hallMini".
 */
export const MINI_PACK = { bundle: 'hallMini', path: 'fui/miniHall' }
