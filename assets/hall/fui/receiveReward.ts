/*
 * Lays out the screen that presents rewards just received, and the two sizes of card for them.
 * Three controllers shape the screen: one chooses between a single button and a pair, one the
 * list's height for large or small cards, and one how many balances get a dark ground. The cards
 * carry their own transition, which turns them face up.
 */
import type { RelationDef, StepDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  component,
  confetti,
  list,
  moonrise,
  part,
  placed,
  radius,
  rewardCard,
  screen,
  uiPackage,
} from '../../kit'
import { cardBack } from '../../kit/cards'

/**
 * Keeps the content centred both ways. The balances use the relation below instead, which leaves
 * their distance from the top alone.
 */
const inTheMiddle: RelationDef[] = [{ sides: ['center-center', 'middle-middle'] }]
const atTheTop: RelationDef[] = [{ sides: ['center-center'] }]

/** A reward's card appears face down, then turns face up. */
const show: StepDef[] = [
  { target: 'back', from: { visible: true } },
  { from: { alpha: 0 }, to: { alpha: 1 }, for: 0.1 },
  { from: { scale: 0.7 }, to: { scale: 1 }, for: 0.14, ease: 'backOut' },
  { at: 0.14, to: { scaleX: 0 }, for: 0.1, ease: 'quadIn' },
  { target: 'back', at: 0.24, to: { visible: false } },
  { at: 0.24, from: { scaleX: 0 }, to: { scaleX: 1 }, for: 0.14 },
]

/**
 * The first call only measures the card, so that its back gets the same size. The back is hidden
 * at rest, so a card that never plays "show" is face up. The transition swaps the sides at 0.14 +
 * 0.1 = 0.24 seconds, when scaleX is 0 and the change can't be seen.
 */
function card(small: boolean) {
  const { w, h } = rewardCard({ small })
  return rewardCard({
    small,
    names: { title: 'name' },
    transitions: { show: { steps: show } },
    children: part('back', cardBack(w, h), { visible: false }),
  })
}

/** A dark background behind a balance. Without it, the hall's own balances in the same place would shine through. */
const pillGround = (x: number, pages: string[]) =>
  box({ fill: '#0A181C', radius: radius.pill, x, y: 30, w: 196, h: 44, pages: { c_pills: pages } })

/**
 * The single button is centred on 552 + 130 = 682. The pair runs from 409 to 955, which has the
 * same middle.
 */
const take = { y: 604, w: 260, h: 80, size: 34 }

/**
 * With one ground, the balances move left by 470 - 357 = 113, half of the 226 between the two
 * grounds.
 */
export default uiPackage('receiveReward', {
  Card: card(false),
  SmallCard: card(true),
  Main: component(screen.w, screen.h, {
    controllers: { button_count: ['1', '2'], c_cards: ['large', 'small'], c_pills: ['0', '1', '2'] },
    children: [
      placed({ relations: inTheMiddle }, [
        moonrise('spine_loader', '恭喜获得', { x: 452, y: 96 }),
        confetti('confetti', { x: 682, y: 328 }),
        list('list_normal', {
          x: screen.w / 2,
          y: 244,
          w: 1160,
          h: 348,
          pivot: [0.5, 0, true],
          layout: 'wrap',
          align: 'center',
          select: 'none',
          on: { c_cards: { small: { y: 234 } } },
        }),
        button('btn_ok', '收下', { ...take, x: 552, pages: { button_count: ['1'] } }),
        button('btn_cancel', '收下', { ...take, x: 695, pages: { button_count: ['2'] } }),
        button('btn_recive', '看视频再领', {
          kind: 'second',
          icon: 'play',
          x: 409,
          y: 606,
          w: 260,
          h: 76,
          pages: { button_count: ['2'] },
        }),
      ]),
      placed({ relations: atTheTop }, [
        pillGround(471, ['1', '2']),
        pillGround(697, ['2']),
        part('currency_comp', 'ui://common/HallCurrencyComp', {
          x: 470,
          y: 30,
          touchable: false,
          on: { c_pills: { 1: { x: 357 } } },
        }),
      ]),
      part('coins', component(0, 0), { touchable: false }),
    ],
  }),
})
