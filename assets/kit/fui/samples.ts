/*
 * Composes the package `samples` from kit pieces: a shop, a reward screen, two offers, a settings
 * window and a dialog for long texts. The constants before the export hold contents and cards that
 * the screens place with `part`, which adds position, starting controller pages and sometimes a
 * title. Much of the geometry comes from layout objects such as `wide`, `slim`, `side` and
 * `tabbed`, and values written after such a spread replace its own.
 */
import {
  amount,
  badge,
  bubble,
  button,
  type Children,
  cardFace,
  cell,
  color,
  component,
  confetti,
  countdown,
  currencies,
  dialog,
  empty,
  entry,
  goodsCard,
  haze,
  heading,
  heroUrl,
  iconText,
  label,
  menuFace,
  moonClock,
  moonDayUrl,
  moonDisc,
  moonrise,
  nightDialog,
  type OfferName,
  offerUrl,
  paper,
  part,
  pointer,
  prizeCard,
  progress,
  redFoot,
  rewardCard,
  ribbon,
  row,
  rulesButton,
  screenHead,
  side,
  slider,
  slim,
  slimOffer,
  tabbed,
  tabList,
  tabs,
  text,
  tile,
  toggle,
  uiPackage,
  veil,
  vipMark,
  wayButton,
  wide,
  wideOffer,
} from '..'

/** Whole screens made of the kit, to compare with the design drawings and to copy from. */

const gift = (icon: OfferName, title: string) => ({ shows: { icon: offerUrl(icon), title } })

/**
 * Styles for a card whose look depends on page "1" of `c_today`. This is no component: its ground,
 * text styles and `turned` are spread into the children of `dayCard`, which therefore has to
 * declare a controller of that name.
 */
const day = cardFace({ c_today: ['1'] })
/**
 * One definition serves all three days of `Wide`; the title has no text here because each part
 * supplies it. The two cells fill the width evenly: 16 + 106 + 10 + 106 + 16 = 254. The second
 * starts on page "1" of `c_received`, the page on which `cell` shows its tick when it is given no
 * `received`.
 */
const dayCard = component(254, 326, {
  controllers: { c_today: ['0', '1'] },
  children: [
    day.ground({ w: 254, h: 326 }),
    text('title', { ...day.title, y: 16, w: 254, h: 36, size: 24, bold: true, align: 'center' }),
    amount('txt_count', { text: '120万', ...day.won, x: 16, y: 60, w: 222, high: 48 }),
    part('cell_0', cell(106, 96, gift('counter', 'x3')), { x: 16, y: 146, ...day.turned }),
    part('cell_1', cell(106, 96, gift('card-double', 'x2')), {
      x: 132,
      y: 146,
      ...day.turned,
      start: { c_received: '1' },
    }),
    button('btn_buy', '12元', { kind: 'price', x: 16, y: 254, w: 222, h: 54, ...day.turned }),
  ],
})

/**
 * Eight cards in two rows of four, to the right of the tabs, which end at x 208. Card 5 stands at
 * x 523, y 408 and, for the price 300, is titled 600万金币. The list of icons needs an entry for
 * every price, or the path would contain "undefined". The list of ribbons may be shorter: from the
 * third card on the text is undefined, and `goodsCard` hides the ribbon. Cards 5 to 7 start
 * without a note, which moves their title down by 10 pixels.
 */
const goods: Children = ['6', '30', '60', '120', '300', '600', '1180', '1980'].map((buy, i) =>
  part(
    `goods_${i}`,
    goodsCard({
      face: i ? 'felt' : 'ivory',
      shows: {
        icon: `kit/art/offers/${['coins-1', 'coins-2', 'coins-3', 'coins-4', 'coins-5', 'counter', 'card-score', 'card-hearts'][i]}.svg`,
        title: `${Number(buy) * 2}万金币`,
        note: 'VIP3加送5%',
        buy,
        ribbon: ['首充双倍', '加送50%'][i],
      },
    }),
    { x: 240 + (i % 4) * 283, y: 116 + Math.floor(i / 4) * 292, start: { c_note: i > 4 ? 'none' : 'shown' } },
  ),
)

/**
 * The keys are the names that `rewardCard` and `prizeCard` fill. `Slim` spreads this into a new
 * object to change the count, so the cards in `Reward` keep 12万.
 */
const won = { icon: offerUrl('coins-3'), count: '12万', title: '金币' }

/**
 * The width 856 spans both columns of tiles in `Side`, from x 286 to 1142, and the button ends
 * exactly at that edge. At 60 pixels high the cell is below the limit of 80, so its picture, 50
 * pixels wide, stands beside the count.
 */
const task = row(856, {
  h: 80,
  children: [
    part('cell', cell(150, 60, gift('ticket', '20000')), { y: 10 }),
    text('title', { text: '完成3局游戏', x: 174, w: 250, h: 80, size: 24, bold: true }),
    progress('progress', { x: 444, y: 27, w: 250, value: 1, max: 50 }),
    button('btn_take', '领取', { x: 728, y: 14, w: 128, h: 50, small: true }),
  ],
})

/**
 * The names in `cards` of `Wide` and `Slim` match the names of parts among their children, so
 * rename both together. In `Wide` the days stand 269 pixels apart, which leaves 15 between cards,
 * and only the first starts as today. In `LongTexts` many pieces are built with a short text and
 * then get a longer `title`, so the layout made for the first has to hold the second. The slider
 * is built 200 wide, and the later `w` sets its part to 428.
 */
export default uiPackage('samples', {
  Shop: component(1364, 768, {
    controllers: { c_tab: ['0', '1', '2'] },
    children: [
      haze(),
      screenHead('商店', {
        bean: { value: 'txt_bean', plus: 'btn_bean_add', text: '128.5万' },
        z: { value: 'txt_z', plus: 'btn_z_add', text: '1280' },
      }),
      tabs(
        { btn_bean: '金币', btn_z: 'Z币', btn_items: '物品' },
        { x: 20, y: 116, w: 188, upright: true, controller: 'c_tab' },
      ),
      goods,
    ],
  }),

  Reward: component(1364, 768, {
    children: [
      veil(),
      moonrise('moon', '恭喜获得', { x: 452, y: 96 }),
      confetti('confetti', { x: 682, y: 328 }),
      part('card_0', rewardCard({ shows: won }), { x: 371, y: 244 }),
      part('card_1', rewardCard({ shows: { icon: offerUrl('ticket'), count: '5', title: '奖券' } }), {
        x: 587,
        y: 244,
      }),
      part('card_2', rewardCard({ small: true, shows: won }), { x: 803, y: 244 }),
      button('btn_video', '看视频再领', { kind: 'second', icon: 'play', x: 409, y: 606, w: 260, h: 76 }),
      button('btn_take', '收下', { x: 695, y: 604, w: 260, h: 80, size: 34 }),
    ],
  }),

  Wide: wideOffer({
    title: '首充礼包',
    hero: 'first-recharge',
    cards: ['day_0', 'day_1', 'day_2'],
    children: [
      label('倒计时结束后恢复12元', { ...wide.foot, y: 446, h: 30, align: 'center', color: color.second }),
      countdown('txt_time', { ...wide.countdown, text: '2天 23:41:08' }),
      [0, 1, 2].map((i) =>
        part(`day_${i}`, dayCard, {
          x: wide.content.x + i * 269,
          y: wide.content.y,
          title: `第${i + 1}天`,
          start: { c_today: i ? '0' : '1' },
        }),
      ),
      ribbon('txt_luck', '大吉', { x: 611, y: 90, icon: { name: 'loader_luck', url: moonDayUrl(7) } }),
      button('btn_buy', '6元购买', { x: 556, y: 460, w: 380, h: 84, size: 34, note: '原价12元', struck: true }),
      ribbon('txt_ribbon', '限时特惠', { x: 548, y: 446 }),
      pointer('pointer', { x: 460, y: 466 }),
    ],
  }),

  Slim: slimOffer({
    title: '免费金币',
    hero: 'video-coins',
    cards: ['card'],
    children: [
      part('card', prizeCard({ shows: { ...won, count: '150万' } }), slim.card),
      ribbon('txt_rate', '超值300%', { x: 82, y: 342 }),
      button('btn_video', '看视频领取', { ...slim.button, icon: 'play' }),
    ],
  }),

  Side: nightDialog(592, {
    title: '设置',
    controllers: { c_tab: ['0', '1'] },
    children: [
      tabs({ btn_game: '游戏', btn_privacy: '隐私' }, { ...side.tabs, controller: 'c_tab', dot: 'img_red' }),
      wayButton('btn_member', '会员卡', { x: 34, y: 490, w: 212, h: 68, lacquer: true, icon: heroUrl('member-card') }),
      tile('音乐', { x: 286, y: 104, w: 422, icon: 'music' }),
      toggle('btn_music', { label: '音乐', x: 596, y: 118, selected: true }),
      tile('音效', { x: 720, y: 104, w: 422, icon: 'sound' }),
      toggle('btn_sound', { label: '音效', x: 1030, y: 118 }),
      wayButton('btn_repair', '修复缓存', { x: 286, y: 192, w: 422, icon: 'repair' }),
      wayButton('btn_user', '用户中心', { x: 720, y: 192, w: 422, icon: 'user' }),
      part('task', task, { x: 286, y: 280 }),
      empty('暂无记录', { ...side.content, y: 370 }),
    ],
  }),

  // Each piece holds a text that is longer than the one it was drawn with.
  LongTexts: dialog(tabbed.w, tabbed.h, {
    title: '个人信息',
    controllers: { c_tab: ['0', '1'] },
    children: [
      tabs({ btn_a: '资料', btn_b: '新人福利礼包专区' }, { ...tabbed.tabs, controller: 'c_tab' }),
      part('menu', menuFace('防沉迷公告', { w: 172 }), { x: 36, y: 270, selected: true }),
      tabList('list_tabs', { x: 36, y: 346, w: 172, rows: 2, items: [{ title: '每日任务' }, { title: '会员任务' }] }),
      rulesButton('btn_rules', { x: 68, y: 512 }),
      button('btn_buy', '购买', { x: 232, y: 104, title: '立即购买(12s)' }),
      button('btn_price', '6', { kind: 'price', icon: currencies.z, x: 380, y: 104, w: 150, title: '1980' }),
      button('btn_yuan', '6元', {
        kind: 'price',
        icon: currencies.z,
        x: 546,
        y: 104,
        w: 150,
        start: { c_icon: 'none' },
      }),
      entry('btn_entry', '礼包', { icon: offerUrl('gift'), x: 232, y: 196, title: '新人福利礼包' }),
      badge('badge', '1', { x: 296, y: 190, title: '128' }),
      vipMark('vip', 'VIP 3', { x: 350, y: 210, title: 'VIP 15' }),
      moonClock('clock', { x: 440, y: 196, title: '120' }),
      moonDisc(2, { x: 520, y: 198, w: 56 }),
      cardFace('felt').ground({ x: 590, y: 190, w: 106, h: 96, corner: 16 }),
      redFoot('txt_worn', '装备中', { x: 590, y: 258, w: 106 }),
      iconText('txt_price', { text: '1440', icon: currencies.z, x: 232, y: 310, w: 188, size: 38, color: color.dear }),
      text('txt_name', { text: '一个长得连缩小之后也还是放不进这一行的名字', x: 440, y: 310, w: 200, h: 48, size: 24 }),
      bubble('txt_bubble', '当前快存满了，金猪储蓄速度减缓', { x: 232, y: 390, w: 464 }),
      { ...slider('slider', { x: 250, y: 500, w: 200, value: 30 }), w: 428 },
      paper({ x: 720, y: 104, w: 380, h: 456 }),
      heading('防沉迷公告', { x: 720, y: 114, w: 380, name: 'txt_notice', ink: true }),
    ],
  }),
})
