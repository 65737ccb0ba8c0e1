/** A room's mode is its play method and its room type in one number: 12 is the classic game in its second room. */
export const roomModeFor = (playMethod: number, roomType: number): number => playMethod * 10 + roomType

export const methodOfMode = (roomMode: number): number => Math.floor(roomMode / 10)

export const typeOfMode = (roomMode: number): number => roomMode % 10

/** The operator's offers are set up for this mode, so it is named for them wherever the player is. */
export const CLASSIC_BEGINNERS = 11

/** The coins that a room is taken to ask for when nobody says. */
export const USUAL_MIN_SCORE = 60000
