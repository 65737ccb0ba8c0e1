import type { CardGroup } from '../../rules/card-def'
import { groupTypeToSvrDef } from '../../rules/card-type-util'
import { OutCardType } from '../../rules/out-card-type'

/**
 * The small tag on a card, which names the group that the card belongs to, such as a straight. Bombs have a tag for
 * each number of cards, from `BOMB_4` to `BOMB_16`. The tag's component has a state (a "page") with the same number for
 * each tag.
 */
export enum CARD_TAG {
  NONE = 0,
  SINGLE = 1,
  DOUBLE = 2,
  THREE = 3,
  THREE_TWO = 4,
  STRAIGHT = 5,
  WOOD_PLATE = 6,
  STEEL_PLATE = 7,
  FLUSH_STRAIGHT = 8,
  KING_BOMB = 10,
  BOMB_4 = 13,
  BOMB_16 = 25,
  TRIBUTE = 26,
}

const TAGS: Partial<Record<OutCardType, CARD_TAG>> = {
  [OutCardType.Single]: CARD_TAG.SINGLE,
  [OutCardType.Pairs]: CARD_TAG.DOUBLE,
  [OutCardType.Three]: CARD_TAG.THREE,
  [OutCardType.Hulu]: CARD_TAG.THREE_TWO,
  [OutCardType.Link]: CARD_TAG.STRAIGHT,
  [OutCardType.DoubleLink]: CARD_TAG.WOOD_PLATE,
  [OutCardType.TripleLink]: CARD_TAG.STEEL_PLATE,
  [OutCardType.SameColorLink]: CARD_TAG.FLUSH_STRAIGHT,
  [OutCardType.FourKings]: CARD_TAG.KING_BOMB,
}

export function tagOf(group: CardGroup | null): CARD_TAG {
  if (!group) return CARD_TAG.NONE
  const type = groupTypeToSvrDef(group)
  if (type !== OutCardType.Bomb) return TAGS[type] ?? CARD_TAG.NONE
  const page = CARD_TAG.BOMB_4 + group.cards.length - 4
  return page <= CARD_TAG.BOMB_16 ? page : CARD_TAG.NONE
}

/** Whether the group is a bomb, a straight flush or the four jokers. */
export const isBigGroup = (group: CardGroup | null): boolean =>
  !!group && groupTypeToSvrDef(group) >= OutCardType.SameColorLink
