export interface RangeGift {
  rangemin: number
  /** -1 means that there is no upper limit. */
  rangemax: number
  id: number
  price: number
}

export interface RoomLevel {
  /** The rooms that these gifts are for, as a room mode: 12 is the game's variant 1 (play method) with room type 2. */
  roomLevel: number
  rangegift: RangeGift[]
}

/** The gift that is offered to a player who has lost `loss` coins in a room of this mode. */
export const giftFor = (levels: RoomLevel[], roomMode: number, loss: number): RangeGift | undefined =>
  levels
    .filter(({ roomLevel }) => roomLevel === roomMode)
    .flatMap(({ rangegift }) => rangegift)
    .find(({ rangemin, rangemax }) => rangemin <= loss && (loss <= rangemax || rangemax === -1))
