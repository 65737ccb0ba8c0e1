/**
 * A room mode combines a variant of the game (the play method) and a room type in one number: 12 is variant 1, the
 * classic game, with room type 2.
 */
export const roomModeFor = (playMethod: number, roomType: number): number => playMethod * 10 + roomType

export const methodOfMode = (roomMode: number): number => Math.floor(roomMode / 10)

export const typeOfMode = (roomMode: number): number => roomMode % 10

/**
 * The room mode of the beginners' rooms of the classic game. Pass this mode when you open an offer, whichever room the
 * player is in, because the operator's offers are configured for this mode.
 */
export const CLASSIC_BEGINNERS = 11

/** Offers and popups that aren't about a certain room assume that a room requires at least this many coins. */
export const USUAL_MIN_SCORE = 60000
