/*
 * Builds the activity centre: a night dialog with tabs and a list of activities on the left and
 * one large content area on the right. The controller `content` chooses what fills that area, and
 * its pages are derived from the keys of `PAGES`. Each key also yields a part that refers by
 * address to a component of this package, so the names in `PAGES` must match the exported keys.
 * The remaining exports are backgrounds and pictures of the same size as the content area.
 */
import {
  box,
  button,
  color,
  component,
  dialog,
  empty,
  field,
  heading,
  label,
  list,
  loader,
  look,
  menuFace,
  night,
  nightDialog,
  paper,
  part,
  radius,
  stretched,
  tabs,
  text,
  type,
  uiPackage,
} from '../../kit'
import { wildFan } from '../wild-fan'

/**
 * The size of the content area. Pages, backgrounds and pictures are all measured from it.
 */
const PAGE = { w: 944, h: 616 }
/**
 * Leaves a margin of 22 pixels above, below and to the right of the content in the dialog of 1240
 * by 660: 274 + 944 + 22 = 1240 and 22 + 616 + 22 = 660.
 */
const CORNER = { x: 274, y: 22 }
const DUSK = 'linear-gradient(180deg,transparent,#0F3438 22%,#0A262B)'
const GIFT = { w: 560, h: 440 }

/** Each kind of content with the component that shows it. */
const PAGES = {
  plugin: 'ActCompPlugin',
  text: 'ActCompScrollTxt',
  image: 'ActCompImg',
  scrollImage: 'ActCompScrollImg',
}

const inNight = component(PAGE.w, PAGE.h, { children: night({ ...PAGE, low: true, hills: 177 }) })

/**
 * WebKit draws dashes wider than it measures them. So a signature that begins with dashes ends beyond the text's right
 * edge, by less than this.
 */
const OVERHANG = 12

/**
 * One paragraph of the text page, used as the list's item. It is 800 pixels wide, while the list
 * in `ActCompScrollTxt` is wider by `OVERHANG`, so that the list's edge doesn't cut off the
 * dashes. Change the two widths together.
 */
const block = component(800, 44, {
  children: text('rich_txt', {
    markup: true,
    w: 800,
    size: type.value,
    color: color.ink,
    leading: 12,
    wrap: true,
    // Can't be seen, but makes WebKit draw the overhang anew when the text changes.
    shadow: `${OVERHANG}px 0 transparent`,
  }),
})

/**
 * Serves both as the page for a single picture and as the one item, `sheet`, of the scrolling
 * page. The relation ties the loader to the component's size.
 */
const image = component(PAGE.w, PAGE.h, {
  children: loader('img_loader', { ...PAGE, fit: 'cover', radius: radius.tab, relations: stretched }),
})

/**
 * A plain array, not a component, so that `eight_wilds` and `longPoster` can both take it as
 * children. The fan sits in a component without size, which lets position and scale apply to the
 * whole fan at once. Its x is 944 / 2 = 472, the same as the centre of the moon, 272 + 200.
 */
const poster = [
  night({
    ...PAGE,
    low: true,
    hills: 177,
    glow: 340,
    behind: box({ ...look.fullMoon, x: 272, y: 140, w: 400, h: 400 }),
  }),
  label('八张级牌 全是百搭', { y: 42, w: PAGE.w, h: 76, size: 52, bold: true, align: 'center', letterSpacing: 6 }),
  part('fan', component(0, 0, { children: wildFan({ x: 0, y: 0 }) }), { x: PAGE.w / 2, y: 250, scale: 1.3 }),
]

const POSTER_RULES = [
  '两副牌的八张级牌，不分花色，全是百搭。',
  '它们都可以当作大小王以外的任何牌。',
  '在大厅选择“八红桃”，即可入场。',
]

/**
 * The poster with a sheet of rules below it, 616 + 300 = 916 pixels high. The paper starts 16
 * pixels below the poster and ends exactly at the bottom: 616 + 16 + 284 = 916. A longer text in
 * `POSTER_RULES` needs a higher label, paper and component.
 */
const longPoster = component(PAGE.w, PAGE.h + 300, {
  children: [
    poster,
    paper({ y: PAGE.h + 16, w: PAGE.w, h: 284 }),
    heading('八红桃玩法', { x: 212, y: PAGE.h + 32, w: 520, ink: true }),
    label(POSTER_RULES.join('\n'), {
      x: 72,
      y: PAGE.h + 132,
      w: 800,
      h: 140,
      size: type.value,
      leading: 12,
      color: color.ink,
      align: 'center',
      wrap: true,
    }),
  ],
})

/**
 * A new key in `PAGES` gets its controller page and its part here without further work, but needs
 * an export of the same name as its value. The gift form has its own part because it is smaller
 * than the content area and is centred in it: x is 274 + (944 - 560) / 2 = 466, y is 22 + (616 -
 * 440) / 2 = 110.
 */
export default uiPackage('actActivityCenter', {
  Main: nightDialog(660, {
    w: 1240,
    hills: 190,
    controllers: { tab: ['0', '1'], rows: ['few', 'many'], content: ['none', ...Object.keys(PAGES), 'custom'] },
    children: [
      tabs({ btn_acts: '活动', btn_notice: '公告' }, { x: 34, y: 34, w: 212, controller: 'tab', dot: 'img_tip' }),
      // With many rows, the lowest lie over the picture of the moon. This dark background keeps them readable there.
      box({ x: 23, y: 290, w: 234, h: 347, radius: radius.card, fill: DUSK, pages: { rows: ['many'] } }),
      list('list_activity_tab', {
        x: 34,
        y: 112,
        w: 212,
        h: 514,
        gap: 8,
        scroll: 'vertical',
        item: menuFace('', { w: 212, dot: 'img_tip' }),
      }),
      loader('loader_bg', { ...CORNER, ...PAGE, fit: 'cover', radius: radius.tab }),
      empty('暂无内容', { ...CORNER, ...PAGE, pages: { content: ['none'] } }),
      Object.entries(PAGES).map(([kind, name]) =>
        part(`page_${kind}`, `ui://actActivityCenter/${name}`, { ...CORNER, pages: { content: [kind] } }),
      ),
      part('page_custom', 'ui://actActivityCenter/ActCompGift', {
        x: CORNER.x + (PAGE.w - GIFT.w) / 2,
        y: CORNER.y + (PAGE.h - GIFT.h) / 2,
        pages: { content: ['custom'] },
      }),
    ],
  }),

  ActCompPlugin: component(PAGE.w, PAGE.h),
  ActCompScrollTxt: component(PAGE.w, PAGE.h, {
    children: [
      paper(PAGE),
      heading('', { name: 'rich_title', x: 212, y: 16, w: 520, ink: true }),
      list('rich_text_compt', {
        x: 72,
        y: 124,
        w: 800 + OVERHANG,
        h: 472,
        item: block,
        scroll: 'vertical',
        select: 'none',
      }),
    ],
  }),
  ActCompImg: image,
  ActCompScrollImg: component(PAGE.w, PAGE.h, {
    children: list('list', { ...PAGE, item: image, items: [{ name: 'sheet' }], scroll: 'vertical', select: 'none' }),
  }),
  ActCompGift: dialog(GIFT.w, GIFT.h, {
    title: '礼品兑换',
    close: false,
    children: [
      field('input_id', { x: 60, y: 116, w: 440, prompt: '请输入卡号' }),
      field('intput_pwd', { x: 60, y: 196, w: 440, prompt: '请输入密码（没有可不填）', password: true }),
      button('btn_exchange', '兑换', { x: 60, y: 300, w: 440, h: 76, size: 30 }),
    ],
  }),

  // Backgrounds and pictures. The operator's configuration names them for the contents of the activity centre.
  通用背景: inNight,
  bg_104: inNight,
  bg_text: component(PAGE.w, PAGE.h, { children: paper(PAGE) }),
  eight_wilds: component(PAGE.w, PAGE.h, { children: poster }),
  eight_wilds_long: longPoster,
})
