/*
 * Builds a three-day first recharge offer and a second component that presents the week card. In
 * the offer, `state` moves between a discounted price, the normal price and claiming, and each
 * page has its own button in the same place. The three day cards come from one builder that takes
 * the middle part of the card, and each carries its own controllers for today and received. The
 * week card component plays its entrance by itself.
 */
import {
  breathe,
  bubble,
  button,
  type Children,
  cardFace,
  cell,
  color,
  component,
  confetti,
  countdown,
  doneMark,
  heroUrl,
  label,
  loader,
  moonrise,
  part,
  picture,
  ribbon,
  text,
  turnUp,
  uiPackage,
  wide,
  wideOffer,
} from '../../kit'

/**
 * Page 1 of `c_today` changes the face. The styles taken from `face` follow that page, so texts
 * and reward cells on a card change along with its ground.
 */
const face = cardFace({ c_today: ['1'] })
const ivory = cardFace('ivory')
const line = { x: 12, w: 230, align: 'center' } as const
/**
 * Fades a picture to 45% once the day is received, which makes the done mark above it stand out.
 */
const paled = { c_received: { 1: { alpha: 0.45 } } }

/**
 * Children are drawn between the title and the done mark, so the mark stays on top of the day's
 * picture. All days get the same three controllers, even a card without reward cells, so code can
 * set them alike.
 */
const day = (children: Children) =>
  component(254, 326, {
    controllers: { c_today: ['0', '1'], c_received: ['0', '1'], c_cells: ['two', 'one'] },
    children: [
      face.ground({ w: 254, h: 326 }),
      text('title', { ...line, ...face.title, y: 16, h: 36, size: 24, bold: true }),
      children,
      doneMark('img_day_get_reward', { x: 103, y: 96, size: 48, pages: { c_received: ['1'] } }),
    ],
  })

/**
 * An `on` written here replaces one that was spread in before it, so the face's changes are merged
 * in by hand for the count and the first cell. On page `one` of `c_cells` the first cell moves
 * from 16 to 74, the middle of the card: (254 - 106) / 2.
 */
const dayOfRewards = day([
  loader('icon', { x: 47, y: 46, w: 160, h: 112, on: paled }),
  text('txt_count', {
    ...line,
    color: color.text,
    y: 154,
    h: 40,
    size: 28,
    bold: true,
    on: { ...face.won.on, c_received: { 1: { color: color.off } } },
  }),
  part('reward_1', cell(106, 96), { x: 16, y: 212, on: { ...face.turned.on, c_cells: { one: { x: 74 } } } }),
  part('reward_2', cell(106, 96), { x: 132, y: 212, ...face.turned }),
])

/**
 * Has a fixed picture and label, and `txt_total` is its own text to fill. The elements `icon`,
 * `txt_count`, `reward_1` and `reward_2` exist only on the other kind of card.
 */
const dayOfCard = day([
  picture(heroUrl('week-card'), { x: 47, y: 56, w: 160, h: 160, on: paled }),
  label('首充周卡', { ...line, ...face.title, y: 222, h: 36, size: 26, bold: true }),
  text('txt_total', { ...line, ...face.note, y: 265, h: 30 }),
])

/**
 * Spread into each element of the discount, so the tip, countdown, ribbon and struck price button
 * come and go together.
 */
const discounted = { pages: { state: ['discounted'] } }
/**
 * One place for the three buttons. Their pages don't overlap, so exactly one is visible in each
 * `state`.
 */
const gold = { x: 556, y: 460, w: 380, h: 84, size: 34 }

/**
 * The cards step by 269, which is a width of 254 and a gap of 15. `breathe` isn't marked to start
 * by itself, while `enter` is. In `MainRewardComp` the tip and button start hidden, and nothing in
 * its controllers or transition shows them, so other code has to.
 */
export default uiPackage('actNewFirstRecharge', {
  Main: wideOffer({
    title: '首充礼包',
    hero: 'first-recharge',
    cards: ['item_1', 'item_2', 'item_3'],
    controllers: { state: ['discounted', 'normal', 'claim'] },
    transitions: { breathe: { steps: [breathe('btn_claim')] } },
    children: [
      text('txt_discount_tip', {
        text: '倒计时结束后恢复{price=12元}',
        vars: true,
        ...wide.foot,
        y: 446,
        h: 30,
        align: 'center',
        color: color.second,
        ...discounted,
      }),
      countdown('txt_time', { ...wide.countdown, text: '2天 23:41:08', ...discounted }),
      label('购买一次，连领三天', {
        ...wide.foot,
        y: 470,
        h: 40,
        size: 24,
        bold: true,
        align: 'center',
        pages: { state: ['normal', 'claim'] },
      }),
      [dayOfRewards, dayOfRewards, dayOfCard].map((card, i) =>
        part(`item_${i + 1}`, card, { x: wide.content.x + i * 269, y: wide.content.y, title: `第${i + 1}天` }),
      ),
      button('btn_buy', '6元购买', {
        ...gold,
        note: '原价12元',
        names: { note: 'txt_price_1' },
        struck: true,
        ...discounted,
      }),
      button('btn_buy_normal', '12元购买', { ...gold, pages: { state: ['normal'] } }),
      ribbon('txt_ribbon', '限时特惠', { x: 548, y: 446, ...discounted }),
      button('btn_claim', '领取', { ...gold, pivot: [0.5, 0.5], pages: { state: ['claim'] } }),
    ],
  }),

  MainRewardComp: component(460, 768, {
    transitions: { enter: { auto: true, steps: turnUp(['card'], 0.3) } },
    children: [
      moonrise('moon', '恭喜获得', { y: 66 }),
      confetti('confetti', { x: 230, y: 296 }),
      part(
        'card',
        component(260, 284, {
          children: [
            ivory.ground({ w: 260, h: 284 }),
            picture(heroUrl('week-card'), { x: 35, y: 16, w: 190, h: 190 }),
            label('首充周卡', { ...ivory.title, y: 208, w: 260, h: 36, size: 26, bold: true, align: 'center' }),
            label('连领7天金币', { ...ivory.second, y: 243, w: 260, h: 28, align: 'center' }),
          ],
        }),
        { x: 100, y: 216, pivot: [0.5, 0.5] },
      ),
      bubble('img_tips', '今天的金币可以领了', { x: 0, y: 530, w: 460, visible: false }),
      button('btn_reward', '去领取', { x: 70, y: 612, w: 320, h: 76, size: 32, visible: false }),
    ],
  }),
})
