export interface RangeGift {
  rangemin: number
  /** -1 for no end. */
  rangemax: number
  id: number
  price: number
}

export interface RoomLevel {
  /** The room's mode. */
  roomLevel: number
  rangegift: RangeGift[]
}

/** The gift for so many coins lost in a room of that mode. */
export const giftFor = (levels: RoomLevel[], roomMode: number, loss: number): RangeGift | undefined =>
  levels
    .filter(({ roomLevel }) => roomLevel === roomMode)
    .flatMap(({ rangegift }) => rangegift)
    .find(({ rangemin, rangemax }) => rangemin <= loss && (loss <= rangemax || rangemax === -1))
