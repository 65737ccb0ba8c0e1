/*
 * Builds a sign-in window with three copies of one card component and a row of buttons below them.
 * The `signState` controller picks the buttons, while each card has its own `ctrlSign` and
 * `subscript` controllers. On `unknown` the window has neither buttons nor pointer.
 */
import {
  button,
  cardFace,
  component,
  doneMark,
  loader,
  moonDayUrl,
  offerUrl,
  part,
  pointer,
  ribbon,
  rulesButton,
  text,
  uiPackage,
  wide,
  wideOffer,
} from '../../kit'

/**
 * Goes to both the card's face and its done mark, so the two change on the same page.
 */
const signed = { ctrlSign: ['1'] }
const card = cardFace(signed)
const line = { x: 12, w: 230, align: 'center', bold: true } as const

/**
 * The index plus one is the `subscript` page: 小吉 shows on page 1, 大吉 on page 3, and page 0 has no
 * ribbon. The number picks the moon picture.
 */
const LUCK = [
  ['小吉', 2],
  ['中吉', 4],
  ['大吉', 7],
] as const

const lot = component(254, 330, {
  controllers: { ctrlSign: ['0', '1'], subscript: ['0', '1', '2', '3'] },
  children: [
    card.ground({ w: 254, h: 330 }),
    loader('icon', { x: 37, y: 56, w: 180, h: 116 }),
    text('title', { ...card.title, ...line, y: 190, h: 36, size: 26 }),
    text('count', { ...card.won, ...line, y: 228, h: 50, size: 38 }),
    doneMark('done', { x: 202, y: 16, size: 36, pages: signed }),
    LUCK.map(([words, moon], i) =>
      ribbon(`luck_${i}`, words, {
        x: -8,
        y: 16,
        icon: { name: `moon_${i}`, url: moonDayUrl(moon) },
        pages: { subscript: [String(i + 1)] },
      }),
    ),
  ],
})

const on = (...signState: string[]) => ({ pages: { signState } })
/**
 * The sign button and its pointer share these pages. The two 全部签到 buttons split them into 0 and 1
 * for video and 2 and 4 for tools, so they can share one place.
 */
const open = on('0', '1', '2', '4')
const foot = { y: 464, w: 340, h: 72 }
const lots = ['compItem1', 'compItem2', 'compItem3']

export default uiPackage('actLuckSign', {
  Main: wideOffer({
    title: '幸运签到',
    hero: 'luck-sign',
    cards: lots,
    controllers: { signState: ['unknown', '0', '1', '2', '3', '4', 'failed'] },
    children: [
      rulesButton('btn_help', wide.rules),
      lots.map((name, i) => part(name, lot, { x: wide.content.x + i * 269, y: 104 })),
      button('btn_sign', '签到', { kind: 'second', ...foot, x: 412, w: 220, ...open }),
      pointer('label_Finger', { x: 650, y: 460, ...open }),
      button('btn_all_tools', '全部签到', { ...foot, x: 740, icon: offerUrl('all-sign'), ...on('2', '4') }),
      button('btn_all_video', '全部签到', { ...foot, x: 740, icon: 'play', ...on('0', '1') }),
      button('btn_go', '去游戏', { ...foot, x: 576, ...on('3') }),
      button('btn_retry', '重试', { kind: 'second', ...foot, x: 576, ...on('failed') }),
    ],
  }),
})
