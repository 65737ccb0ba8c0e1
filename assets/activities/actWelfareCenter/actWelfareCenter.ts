/*
 * Builds the welfare window with two tabs: a horizontal row of welfare cards and a vertical list
 * of prizes. The tabs and both lists share the `switch` controller, so one list shows at a time.
 * The package also exports small title and picture components, which cards load by name into their
 * empty loaders.
 */
import {
  box,
  button,
  cardFace,
  color,
  component,
  dot,
  drawing,
  type HeroName,
  heroUrl,
  label,
  list,
  loader,
  look,
  nightDialog,
  offer,
  offerUrl,
  side,
  tabs,
  text,
  uiPackage,
  wayButton,
} from '../../kit'

const felt = cardFace('felt')
/**
 * The size of a title, shared by the loader on the card and the title components, so a title fills
 * its loader without scaling.
 */
const NAME = { w: 145, h: 36 }

/**
 * Picture, title and button words are all blank here, so code must fill them for each card.
 */
const welfare = component(161, 362, {
  children: [
    felt.ground({ w: 161, h: 362 }),
    loader('loader_item_icon', { x: 8, y: 43, w: 145, h: 145 }),
    loader('loader_title_icon', { x: 8, y: 213, ...NAME }),
    button('btn_welfare', '', { kind: 'price', small: true, x: 12, y: 290, w: 137, h: 52 }),
    dot('tip_flag', { x: 135, y: 10 }),
  ],
})

/**
 * Gives the three buttons one place, each on its own page of `state`. They end at 836, which is 20
 * pixels from the edge of the row.
 */
const on = (page: string) => ({ x: 660, y: 26, w: 176, h: 60, size: 24, pages: { state: [page] } })

/**
 * The received button is grey and takes no touches, so on that page it only tells the state.
 */
const prize = component(856, 112, {
  controllers: { state: ['go', 'video', 'received'] },
  children: [
    box({ ...look.tile, w: 856, h: 112 }),
    felt.hollow({ x: 16, y: 16, w: 80, h: 80 }),
    offer('ticket', { x: 24, y: 24, size: 64 }),
    text('txt_title', { x: 118, y: 21, w: 520, h: 38, size: 26, bold: true }),
    text('txt_desc', { x: 118, y: 61, w: 520, h: 30, color: color.second }),
    button('btn_go', '前往', { ...on('go'), kind: 'second' }),
    button('btn_video', '看视频', { ...on('video'), icon: 'play' }),
    button('btn_received', '已领取', { ...on('received'), grayed: true, touchable: false }),
  ],
})

/**
 * Draws the words as a component, so that a loader can show them like a picture.
 */
const title = (words: string) =>
  component(NAME.w, NAME.h, { children: label(words, { ...NAME, size: 24, bold: true, align: 'center' }) })
/**
 * The picture may have another name than the component: `free_hpbean` draws `ad-welfare`.
 */
const icon = (hero: HeroName) => drawing(heroUrl(hero), 260, 260)
const content = { ...side.content, h: 362, gap: 12, select: 'none' } as const
/**
 * The order ties tabs to pages: the first tab goes with `free_hpbean`, the second with `ticket`.
 * The lists repeat these names in their own `pages`, so a rename has to reach them too.
 */
const pages = ['free_hpbean', 'ticket']

/**
 * The keys after `Main` act as identifiers for data outside the code, so renaming one breaks the
 * rows that use it.
 */
export default uiPackage('actWelfareCenter', {
  Main: nightDialog(508, {
    title: '福利中心',
    hills: 222,
    controllers: { switch: pages },
    children: [
      tabs({ btn_welfare: '福利', btn_prize: '奖券' }, { ...side.tabs, controller: 'switch', pages }),
      wayButton('btn_click', '兑豪礼', { x: 34, y: 406, w: 212, h: 68, lacquer: true, icon: offerUrl('ticket') }),
      list('list_item', {
        ...content,
        item: welfare,
        layout: 'row',
        align: 'center',
        scroll: 'horizontal',
        pages: { switch: ['free_hpbean'] },
      }),
      list('list_ticket', { ...content, item: prize, scroll: 'vertical', pages: { switch: ['ticket'] } }),
    ],
  }),

  // The titles and icons that rows of the configuration can name.
  title_relief: title('救济金'),
  title_free_hpbean: title('广告福利'),
  title_natural_month_signin: title('每月签到'),
  title_luck_sign: title('幸运签到'),
  title_hourly_benefits: title('整点福利'),
  title_active_star: title('活跃之星'),
  relief: icon('relief'),
  free_hpbean: icon('ad-welfare'),
  natural_month_signin: icon('luck-sign'),
  hourly_benefits: icon('hourly-benefits'),
  active_star: icon('active-star'),
})
