/*
 * Builds a top-up notice through the shared helper and a welcome window with a wrapping list of
 * gifts. Each gift is a tile whose face and count ribbon follow its own controllers.
 */
import {
  button,
  cardFace,
  color,
  component,
  facePages,
  label,
  list,
  loader,
  radius,
  ribbon,
  text,
  uiPackage,
  wide,
  wideOffer,
} from '../../kit'
import { topUpNotice } from '../top-up'

/**
 * Binds the light look to the `ivory` page of `face`, so the tile must declare a controller of
 * that name.
 */
const card = cardFace({ face: ['ivory'] })

/**
 * The count ribbon is blank until code fills it, and page 0 of `c_count` hides it for a gift
 * without a count.
 */
const tile = component(254, 168, {
  controllers: { face: facePages, c_count: ['0', '1'] },
  children: [
    card.ground({ w: 254, h: 168, corner: radius.button }),
    loader('loader_icon', { x: 62, y: 22, w: 130, h: 90 }),
    text('txt_name', { ...card.title, x: 12, y: 118, w: 230, h: 34, size: 22, bold: true, align: 'center' }),
    ribbon('txt_count', '', { x: -8, y: 14, pages: { c_count: ['1'] } }),
  ],
})

const foot = { ...wide.foot, align: 'center' } as const

/**
 * The list has no scrolling and room for two rows: 2 * 168 + 12 = 348. The button gets its words
 * from code.
 */
export default uiPackage('actNewUserSupplement', {
  Main: topUpNotice('新手补充', '还可补充{times=0}次', 'txt_left_times'),
  RegistComp: wideOffer({
    title: '注册奖励',
    hero: 'welcome-gate',
    close: false,
    cards: ['list_item'],
    children: [
      label('欢迎来到翻簇', { ...foot, y: 447, h: 38, size: 26, bold: true, letterSpacing: 2 }),
      label('这些见面礼请收下', { ...foot, y: 491, h: 30, color: color.second }),
      list('list_item', { ...wide.content, y: 104, h: 348, item: tile, layout: 'wrap', gap: [15, 12], scroll: 'none' }),
      button('btn_goto', '', { x: 556, y: 472, w: 380, h: 76, size: 32 }),
    ],
  }),
})
