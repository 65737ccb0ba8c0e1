import type { CardVO } from './card-def'

/** The kinds of play as the game server numbers them. */
export enum OutCardType {
  Null = 0,
  Single = 1,
  Pairs = 2,
  Three = 3,
  Hulu = 4,
  Link = 5,
  DoubleLink = 6,
  TripleLink = 7,
  SameColorLink = 8,
  Bomb = 9,
  FourKings = 10,
}

/** A card in the player's hand. */
export class HandCardVO {
  /** The card's place in the hand as it was dealt. */
  initIndex = 0
  /** The card's place in its group, if the player has arranged the card in a group. */
  clearUpIdx = 0

  constructor(public cardVO: CardVO) {}
}
