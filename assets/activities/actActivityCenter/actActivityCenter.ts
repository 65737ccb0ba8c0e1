import {
  box,
  button,
  color,
  component,
  dialog,
  empty,
  field,
  heading,
  list,
  loader,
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

const PAGE = { w: 944, h: 616 }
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

const inNight = component(PAGE.w, PAGE.h, { children: night({ ...PAGE, low: true, hills: 177, glow: 260 }) })

const block = component(800, 44, {
  children: text('rich_txt', { markup: true, w: 800, size: type.value, color: color.ink, leading: 12, wrap: true }),
})

const image = component(PAGE.w, PAGE.h, {
  children: loader('img_loader', { ...PAGE, fit: 'cover', radius: radius.tab, relations: stretched }),
})

export default uiPackage('actActivityCenter', {
  Main: nightDialog(660, {
    w: 1240,
    hills: 190,
    controllers: { tab: ['0', '1'], rows: ['few', 'many'], content: ['none', ...Object.keys(PAGES), 'custom'] },
    children: [
      tabs({ btn_acts: '活动', btn_notice: '公告' }, { x: 34, y: 34, w: 212, controller: 'tab', dot: 'img_tip' }),
      // Rows that reach the moon couldn't be read on it.
      box({ x: 24, y: 290, w: 232, h: 346, radius: radius.card, fill: DUSK, pages: { rows: ['many'] } }),
      list('list_activity_tab', {
        ...{ x: 34, y: 112, w: 212, h: 514, gap: 8, scroll: 'vertical' },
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
      list('rich_text_compt', { x: 72, y: 124, w: 800, h: 472, item: block, scroll: 'vertical', select: 'none' }),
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

  // The grounds that the configuration's items name.
  通用背景: inNight,
  bg_104: inNight,
  bg_text: component(PAGE.w, PAGE.h, { children: paper(PAGE) }),
})
