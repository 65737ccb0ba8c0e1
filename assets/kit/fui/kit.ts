import {
  type ButtonKind,
  box,
  button,
  buttonFace,
  cardBack,
  cardPictures,
  color,
  component,
  dialog,
  empty,
  entry,
  handCard,
  heads,
  headUrl,
  heroes,
  heroUrl,
  iconButton,
  label,
  list,
  look,
  moonClock,
  offer,
  offers,
  offerUrl,
  part,
  picture,
  playedCard,
  progressBar,
  row,
  spinner,
  tabFace,
  text,
  tick,
  toast,
  uiPackage,
  waiting,
} from '..'

/** Every piece of the kit as a component of its own, as an example of how to use it. */

const kinds: ButtonKind[] = ['main', 'second', 'danger', 'quiet', 'lacquer', 'price', 'bare']

/**
 * Each entry gives the controller pages a hand card starts on and, if wanted, its tag. The
 * position in the table sets the name and place in `CardStates`: entry 3 becomes `card_3` at x
 * 336. Pages are strings, and one entry may set several controllers together.
 */
const cardStates: [start: Record<string, string>, tag?: number][] = [
  [{}, 8],
  [{ cSelected: '1' }, 14],
  [{ cAnim: '1' }],
  [{ cAnim: '2' }],
  [{ cAnim: '3' }],
  [{ cWild: '1', cSelected: '1', cSelectedWild: '1' }],
  [{ cWild: '1' }, 5],
]

/**
 * Lays pictures out in rows of eight, each with its file name below. The width is that of eight
 * columns even for fewer paths, while the height grows by whole rows.
 */
const sheet = (paths: readonly string[], size: number) =>
  component(8 * (size + 20), Math.ceil(paths.length / 8) * (size + 44), {
    children: paths.map((path, i) => {
      // With `size` 64, picture 9 lands at x 94, y 108. The 10 is half of the 20 pixels between
      // pictures, so a label that starts 10 further left and is `size + 20` wide fills the column
      // and stays centred.
      const [x, y] = [(i % 8) * (size + 20) + 10, Math.floor(i / 8) * (size + 44)]
      // The flag `g` is needed because folder and ending are two separate matches:
      // `kit/art/offers/gift.svg` becomes `gift`.
      const name = path.replace(/.*\/|\.svg/g, '')
      return [
        picture(path, { x, y, w: size, h: size }),
        label(name, {
          x: x - 10,
          y: y + size + 4,
          w: size + 20,
          h: 24,
          size: 17,
          align: 'center',
          color: color.second,
        }),
      ]
    }),
  })

/**
 * The card pictures are spread first, so a component below with the same key would replace one.
 */
export default uiPackage('kit', {
  ...cardPictures,

  Buttons: component(700, 330, {
    children: [
      kinds.map((kind, i) => [
        button(`btn_${kind}`, '确定', { kind, x: (i % 4) * 176, y: Math.floor(i / 4) * 90 }),
        button(`btn_small_${kind}`, '领取', { kind, small: true, x: i * 100, y: 180 }),
      ]),
      button('btn_start', '快速开始', { x: 0, y: 240, w: 330, h: 80, note: '经典翻簇.高级场' }),
      button('btn_video', '看视频再领', { x: 350, y: 248, kind: 'second', icon: 'play' }),
    ],
  }),
  ButtonMain: buttonFace('确定'),
  ButtonSecond: buttonFace('提示', { kind: 'second' }),
  Tab: tabFace('金币', { w: 134 }),
  Entries: component(500, 90, {
    children: [
      entry('btn_gift', '福利中心', { icon: 'kit/art/offers/gift.svg' }),
      entry('btn_shop', '商店', { icon: 'shop', x: 100, iconSize: 40, size: 20 }),
      iconButton('btn_back', 'back', { x: 220, y: 10 }),
      moonClock('clock', { x: 310, y: 10, title: '18' }),
      tick('tick_sound', '音效', { x: 400, y: 22 }),
    ],
  }),

  Dialog: dialog(620, 380, {
    title: '提示',
    controllers: { c_state: ['none', 'one', 'two'] },
    children: [
      text('txt_content', {
        x: 40,
        y: 96,
        w: 540,
        h: 170,
        size: 24,
        align: 'center',
        wrap: true,
        text: '确定要离开房间吗？',
      }),
      button('btn_cancel', '取消', { x: 90, y: 276, w: 200, kind: 'quiet', pages: { c_state: ['two'] } }),
      button('btn_ok', '确定', { x: 330, y: 276, w: 200, pages: { c_state: ['one', 'two'] } }),
    ],
  }),
  ListDialog: dialog(620, 520, {
    title: '签到',
    children: list('list', { x: 40, y: 110, w: 540, h: 376, item: 'ui://kit/Row', scroll: 'vertical' }),
  }),
  EmptyDialog: dialog(620, 420, { title: '消息', children: empty('暂时没有消息', { x: 0, y: 150, w: 620 }) }),
  Row: row(540, {
    children: [
      offer('calendar', { x: 12, y: 12 }),
      text('title', { text: '每日登录', x: 76, h: 72, size: 22, bold: true }),
      button('btn_take', '领取', { x: 442, y: 10, small: true }),
    ],
  }),
  Progress: progressBar(420),
  Toast: toast(),
  Waiting: waiting('加载中...'),
  Spinner: spinner,

  HandCard: handCard({ value: 'ui://kit/b9', suit: 'ui://kit/64' }),
  PlayedCard: playedCard({ value: 'ui://kit/r10', suit: 'ui://kit/48', tag: 5 }),
  CardBack: cardBack(),
  CardStates: component(800, 150, {
    children: cardStates.map(([start, tag], i) =>
      part(`card_${i}`, handCard({ value: 'ui://kit/r10', suit: 'ui://kit/48', tag }), { x: i * 112, start }),
    ),
  }),

  Offers: sheet(offers.map(offerUrl), 64),
  Heroes: sheet(heroes.map(heroUrl), 130),
  Heads: sheet(heads.map(headUrl), 96),
  Titles: component(760, 300, {
    children: [
      box({ ...look.moon, w: 760, h: 300, radius: 24 }),
      ['win', 'lose', 'reward'].map((name, i) =>
        picture(`kit/art/title-${name}.svg`, { x: 20, y: 20 + i * 92, w: 720, h: 76, color: color.ink }),
      ),
    ],
  }),
})
