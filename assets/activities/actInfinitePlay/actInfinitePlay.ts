/*
 * Sells two passes, each on a card with its refills, instant rewards and price, and adds a notice
 * for an automatic refill. The controller `mall_statue` says whether two, one or no passes are on
 * offer. Inside a card, `c_held` and `c_limit` change the look and show the purchase limit.
 */
import {
  amount,
  button,
  cardFace,
  cell,
  component,
  label,
  list,
  moonDisc,
  part,
  ribbon,
  rulesButton,
  type TextOptions,
  text,
  uiPackage,
  wide,
  wideOffer,
} from '../../kit'
import { noPack } from '../packs'
import { topUpNotice } from '../top-up'

/**
 * Used both for the card's colours and for the pages of the ribbon with the time left, so the two
 * always change together.
 */
const held = { c_held: ['1'] }
const card = cardFace(held)
/**
 * The content's column has equal margins: 22 + 344 + 22 = 388. Two reward cells fill it exactly:
 * 166 + 12 + 166 = 344.
 */
const inner = { x: 22, w: 344 }
/**
 * Ends at 286 + 80 = 366, the right edge of `inner`. The declared type keeps `align` from widening
 * to a plain string.
 */
const limit: TextOptions = { x: 286, w: 80, align: 'right', pages: { c_limit: ['1'] } }

/** The card of a pass that the player can buy. While he holds the pass, the card is ivory instead of green. */
const passCard = (n: number, phase: 2 | 4) =>
  component(388, 442, {
    controllers: { c_held: ['0', '1'], c_limit: ['0', '1'] },
    children: [
      card.ground({ w: 388, h: 442 }),
      moonDisc(phase, { x: 22, y: 30, w: 52 }),
      text('title', { ...card.title, x: 88, y: 24, w: 190, h: 36, size: 26, bold: true }),
      text(`room_name_${n}`, { ...card.second, x: 88, y: 58, w: 190, h: 28 }),
      label('限购', { ...card.second, ...limit, y: 28, h: 24 }),
      text(`limit_${n}`, { ...card.title, ...limit, y: 53, h: 30, size: 22, bold: true }),
      card.hollow({ ...inner, y: 98, h: 114 }),
      label('金币不足时，自动补充', { ...card.second, ...inner, y: 107, h: 30, align: 'center' }),
      amount(`replenish_count_${n}`, { ...card.won, x: 36, y: 131, w: 192, high: 48, align: 'right' }),
      text(`replenish_time_${n}`, { ...card.title, x: 238, y: 158, w: 116, h: 32, size: 22 }),
      label('立得', { ...card.second, ...inner, y: 225, h: 24, align: 'center' }),
      list(`list_reward_${n}`, {
        ...inner,
        y: 254,
        h: 68,
        item: cell(166, 68),
        layout: 'row',
        gap: 12,
        align: 'center',
        scroll: 'horizontal',
      }),
      button(`btn_buy_${n}`, '', {
        kind: 'price',
        ...inner,
        y: 344,
        h: 76,
        note: '',
        names: { note: 'price_1' },
        struck: true,
        ...card.turned,
      }),
      ribbon(`left_time_${n}`, '', { x: -8, y: -16, pages: held }),
    ],
  })

const { x, w } = wide.content
const y = 106

/**
 * With one pass left, the first card moves to the middle. The two cards span 404 + 388 = 792
 * pixels, and a single one is centred in that at (792 - 388) / 2 = 202. On `show0` both are hidden
 * and `noPack` appears instead.
 */
export default uiPackage('actInfinitePlay', {
  Main: wideOffer({
    title: '无限畅玩',
    hero: 'unlimited-play',
    cards: ['mall_1', 'mall_2'],
    controllers: { mall_statue: ['show2', 'show1', 'show0'] },
    children: [
      rulesButton('btn_help', wide.rules),
      part('mall_1', passCard(1, 2), {
        x,
        y,
        pages: { mall_statue: ['show1', 'show2'] },
        on: { mall_statue: { show1: { x: x + 202 } } },
      }),
      part('mall_2', passCard(2, 4), { x: x + 404, y, pages: { mall_statue: ['show2'] } }),
      noPack({ x, y: 200, w, pages: { mall_statue: ['show0'] } }),
    ],
  }),
  MainReplenishComp: topUpNotice('无限畅玩', '金币不足，已自动补充'),
})
