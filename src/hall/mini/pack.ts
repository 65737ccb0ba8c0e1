/**
 * The package "miniHall" with the screens of the hall in the mini-game build of this app. The normal build uses only
 * the other package of this bundle, "hallMini".
 */
export const MINI_PACK = { bundle: 'hallMini', path: 'fui/miniHall' }
