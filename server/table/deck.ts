import { CARD_CONF } from '../../src/game218/rules/card-def'

const ONE_DECK = Object.values(CARD_CONF)

type Chance = () => number

function shuffle<T>(list: T[], random: Chance): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1))
    ;[list[i], list[j]] = [list[j]!, list[i]!]
  }
  return list
}

const split = (deck: readonly number[]): number[][] =>
  [0, 1, 2, 3].map((chair) => deck.slice((chair * deck.length) / 4, ((chair + 1) * deck.length) / 4))

export const deal = (random: Chance): number[][] => split(shuffle([...ONE_DECK, ...ONE_DECK].flat(), random))

/**
 * Deals as if the cards of the last hand had only been gathered up: cards of one rank lie together, so there are many
 * bombs.
 */
export function dealUnshuffled(random: Chance): number[][] {
  const groups = ONE_DECK.flatMap((rank) => {
    const cards = shuffle([...rank, ...rank], random)
    const parts: number[][] = []
    while (cards.length > 0) parts.push(cards.splice(0, 2 + Math.floor(random() * 3)))
    return parts
  })
  return split(shuffle(groups, random).flat())
}

const JOKERS = ONE_DECK.filter((rank) => rank.length === 1).flat()

/**
 * Gives each player in `chairs` a wild card in exchange for a plain card. Each wild card is taken from a player outside
 * `chairs`: the one who holds the most wild cards.
 */
export function favour(hands: number[][], chairs: readonly number[], wilds: readonly number[]): void {
  const isWild = (card: number) => wilds.includes(card)
  const count = (hand: number[]) => hand.filter(isWild).length
  const givers = hands.filter((_, chair) => !chairs.includes(chair))
  for (const chair of chairs) {
    const [giver] = givers.sort((a, b) => count(b) - count(a))
    if (!giver?.some(isWild)) return
    const hand = hands[chair]!
    const plain = hand.findIndex((card) => !isWild(card) && !JOKERS.includes(card))
    const wild = giver.findIndex(isWild)
    ;[hand[plain], giver[wild]] = [giver[wild]!, hand[plain]!]
  }
}
