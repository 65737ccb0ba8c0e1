import {
  box,
  type Children,
  cardPictures,
  color,
  component,
  icon,
  label,
  look,
  moonPhase,
  picture,
  uiPackage,
} from '../../kit'

const W = 896
const LEFT = 28

// Cards

const SUITS: Record<string, { id: number; red: boolean }> = {
  '♦': { id: 16, red: true },
  '♣': { id: 32, red: false },
  '♥': { id: 48, red: true },
  '♠': { id: 64, red: false },
}
const RANKS: Record<string, number> = { A: 1, J: 11, Q: 12, K: 13 }
const JOKERS: Record<string, string> = { 小王: 'b14', 大王: 'r15' }

const own = (name: string | number) => `ui://gameRule218/${name}`

/** "♠8" is a card, "*♥8" a wild one, "大王" a joker. */
function card(code: string, x: number, y: number): Children {
  const isWild = code.startsWith('*')
  const name = isWild ? code.slice(1) : code
  const print = isWild ? '#FFF3D8' : undefined
  const paper = isWild ? 'linear-gradient(180deg,#D8402F,#A3211A)' : 'linear-gradient(180deg,#FFFDF4,#F1E4C6)'
  const shadow = '0 0 0 1px #B9A57C,-2px 0 5px rgba(0,0,0,.3)'
  const suit = SUITS[name[0]!]
  const rank = name.slice(1)
  return [
    box({ x, y, w: 50, h: 70, radius: 7, fill: paper, shadow }),
    suit
      ? [
          picture(own(`${suit.red ? 'r' : 'b'}${RANKS[rank] ?? rank}`), {
            x: x + 6,
            y: y + 7,
            w: 24,
            h: 30,
            color: print,
          }),
          picture(own(suit.id), { x: x + 7, y: y + 43, w: 19, h: 19, color: print }),
        ]
      : picture(own(JOKERS[name]!), { x: x + 7, y: y + 8, w: 22, h: 48 }),
  ]
}

/** Cards that lie over each other, as they are played. */
const cards = (codes: string, x: number, y: number, step = 36): Children =>
  codes.split(' ').map((code, i) => card(code, x + i * step, y))

// Pages

const page = (title: string, children: Children, h = 520) =>
  component(W, h, {
    children: [
      moonPhase(4, { x: LEFT, y: 14, w: 24 }),
      label(title, { x: LEFT + 36, y: 6, w: 600, h: 40, size: 26, bold: true, color: color.won }),
      children,
      box({ ...look.row, y: h - 1, w: W, h: 1 }),
    ],
  })

const words = (text: string, y: number, { x = LEFT, w = W - 2 * LEFT } = {}) =>
  label(text, { x, y, w, size: 24, leading: 10, wrap: true })

const name = (text: string, x: number, y: number, w = 120) => label(text, { x, y, w, h: 70, size: 24, bold: true })

const note = (text: string, x: number, y: number, w = 400) =>
  label(text, { x, y, w, h: 70, size: 20, wrap: true, color: color.second })

const SAME = '\n其余规则与经典翻簇相同。'

const order: [code: string, caption: string][] = [
  ['♠2', '最小'],
  ['♠3', ''],
  ['♠Q', ''],
  ['♠K', ''],
  ['♠A', ''],
  ['♠8', '级牌'],
  ['小王', ''],
  ['大王', '最大'],
]

const types: [name: string, codes: string][] = [
  ['单张', '♠K'],
  ['顺子', '♠5 ♥6 ♣7 ♠8 ♦9'],
  ['对子', '♠9 ♥9'],
  ['连对', '♠4 ♥4 ♠5 ♦5 ♣6 ♥6'],
  ['三张', '♠J ♥J ♣J'],
  ['钢板', '♠7 ♥7 ♣7 ♠8 ♥8 ♦8'],
  ['三带二', '♠Q ♥Q ♦Q ♣3 ♠3'],
]

const bombs: [name: string, codes: string, note: string][] = [
  ['4张炸弹', '♠5 ♥5 ♣5 ♦5', '点数相同的四张牌'],
  ['5张炸弹', '♠3 ♥3 ♣3 ♦3 ♠3', '多一张就更大，张数相同比点数'],
  ['同花顺', '♠5 ♠6 ♠7 ♠8 ♠9', '同一花色的五张顺子，大过5张炸弹'],
  ['6张炸弹', '♠4 ♥4 ♣4 ♦4 ♠4 ♥4', '大过同花顺，再往上是7张、8张……'],
  ['天王炸', '小王 小王 大王 大王', '四张王，没有更大的牌'],
]

const places: [partner: string, rate: string, levels: string][] = [
  ['伙伴第二名', '4 倍', '升 3 级'],
  ['伙伴第三名', '2 倍', '升 2 级'],
  ['伙伴第四名', '1 倍', '升 1 级'],
]

const levelCards = '*♠8 *♥8 *♣8 *♦8 *♠8 *♥8 *♣8 *♦8'

const classic = [
  page('怎么玩', [
    words(
      '四人用两副牌，共108张，每人27张。坐在对面的是伙伴，最先出完牌的人和他的伙伴获胜。\n轮到自己时，出同一牌型里更大的牌，或者不要。其他人都不要，最后出牌的人重新出牌；他的牌已经出完，就由伙伴出。\n每局有一个级数，这个点数的牌叫级牌，比A还大。比如打8的一局：',
      62,
    ),
    order.map(([code, caption], i) => [
      card(code, LEFT + 16 + i * 104, 324),
      i > 0 && icon('next', { x: LEFT - 24 + i * 104, y: 347, size: 24, color: color.second }),
      caption && label(caption, { x: LEFT - 9 + i * 104, y: 402, w: 100, h: 30, size: 20, align: 'center' }),
    ]),
  ]),
  page('牌型', [
    types.map(([title, codes], i) => {
      const x = LEFT + (i % 2) * 400
      const y = 66 + Math.floor(i / 2) * 96
      return [name(title, x, y), cards(codes, x + 110, y)]
    }),
    note('连对是三个相连的对子，钢板是两个相连的三张。顺子里A可以最大，也可以当1。', LEFT + 400, 354, 420),
    words('只有同一牌型、同样张数的牌能比大小；炸弹可以压住上面所有牌型。', 458),
  ]),
  page('炸弹（从小到大）', [
    bombs.map(([title, codes, about], i) => {
      const y = 62 + i * 90
      return [name(title, LEFT, y), cards(codes, LEFT + 124, y), note(about, LEFT + 420, y, 420)]
    }),
  ]),
  page('百搭', [
    words('红桃级牌是百搭，一局有两张。它可以当作大小王以外的任何一张牌；单独出时，和其他级牌一样大。打8的一局：', 62),
    name('三张', LEFT, 168),
    cards('♠9 ♦9 *♥8', LEFT + 124, 168),
    note('百搭当作9', LEFT + 420, 168),
    name('同花顺', LEFT, 268),
    cards('♣3 ♣4 *♥8 ♣6 ♣7', LEFT + 124, 268),
    note('百搭当作梅花5', LEFT + 420, 268),
    name('5张炸弹', LEFT, 368),
    cards('♠K ♥K ♣K ♦K *♥8', LEFT + 124, 368),
    note('百搭当作K', LEFT + 420, 368),
  ]),
  page('进贡', [
    words(
      '从第二局起，上一局的最后一名要进贡：把手里最大的牌交给第一名，百搭不用交。第一名还给他一张10或更小的牌，级牌不能还。\n最后两名是一队时，两人都要进贡：大的一张归第一名，另一张归第二名。\n要进贡的人手里有两张大王，就可以抗贡，这一局不用交牌。',
      62,
    ),
    name('进贡', LEFT, 338, 80),
    card('大王', LEFT + 80, 338),
    icon('next', { x: LEFT + 150, y: 355, size: 36, color: color.second }),
    label('第一名', { x: LEFT + 200, y: 338, w: 90, h: 70, size: 24 }),
    name('还贡', LEFT + 400, 338, 80),
    card('♣3', LEFT + 480, 338),
    icon('next', { x: LEFT + 550, y: 355, size: 36, color: color.second }),
    label('最后一名', { x: LEFT + 600, y: 338, w: 120, h: 70, size: 24 }),
  ]),
  page('输赢', [
    words('第一名的一队获胜。伙伴的名次越靠前，赢得越多，升得越快：', 62),
    places.map(([partner, rate, levels], i) => {
      const x = LEFT + i * 284
      return [
        box({ ...look.felt, x, y: 124, w: 268, h: 190 }),
        label(partner, { x, y: 138, w: 268, h: 44, size: 24, align: 'center' }),
        label(rate, { x, y: 186, w: 268, h: 60, size: 40, bold: true, align: 'center', color: color.won }),
        label(levels, { x, y: 254, w: 268, h: 40, size: 22, align: 'center', color: color.second }),
      ]
    }),
    words(
      '级数从2打到A。\n有加倍的场次，发牌后可以选择加倍或超级加倍：自己的输赢都会跟着翻倍。\n输的金币不会超过身上有的。',
      340,
    ),
  ]),
]

const wildPictures = [
  page(
    '八张级牌，全是百搭',
    [
      words('不分花色，两副牌里的八张级牌都是百搭。打8的一局：', 66),
      cards(levelCards, 180, 150, 68),
      words('每张百搭都可以当作大小王以外的任何牌。', 270),
      words('手里的百搭越多，能凑出的炸弹和同花顺就越多。', 316),
    ],
    420,
  ),
  page(
    '凑出你要的牌',
    [
      name('同花顺', LEFT, 80),
      cards('♥10 *♠8 *♣8 ♥K ♥A', LEFT + 124, 80),
      note('两张百搭当作红桃J和Q', LEFT + 420, 80),
      name('7张炸弹', LEFT, 190),
      cards('♠6 ♥6 ♣6 ♦6 *♥8 *♦8 *♠8', LEFT + 124, 190),
      note('三张百搭当作6', LEFT + 420, 190),
      name('钢板', LEFT, 300),
      cards('♠J ♦J *♣8 ♠Q ♣Q *♦8', LEFT + 124, 300),
      note('两张百搭补齐三张J和三张Q', LEFT + 420, 300),
    ],
    420,
  ),
  page(
    '炸弹更大',
    [
      words('同点数的八张牌加上八张百搭，炸弹最多可以有16张。张数多的总是更大：', 66),
      cards('♠A ♥A ♣A ♦A ♠A ♥A ♣A ♦A *♠8 *♥8 *♣8 *♦8 *♠8 *♥8 *♣8 *♦8', 74, 160, 46),
      words('只有天王炸能压住它。', 270),
    ],
    420,
  ),
]

const pages = (method: string, list: ReturnType<typeof page>[], prefix = '') =>
  Object.fromEntries(list.map((each, i) => [`${prefix}218_${method}_${String(i + 1).padStart(2, '0')}`, each]))

/** The rules by play method: 1 the classic one, 2 with new partners every hand, 3 unshuffled, 6 with eight wild cards. */
export default uiPackage('gameRule218', {
  ...cardPictures,
  ...pages('01', classic),
  ...pages('02', [
    page('每局换伙伴', [
      words(
        '发牌时会翻出一张明牌。它在两副牌里各有一张，拿到这两张牌的人这一局是伙伴；两张都在同一个人手里，就和坐在对面的人一队。',
        62,
      ),
      cards('♠7 ♠7', 380, 190, 66),
      words(`每局都打2，不升级。每个人各算各的分，打完约定的局数，分高的人获胜。${SAME}`, 300),
    ]),
  ]),
  ...pages('03', [
    page('牌不洗匀', [
      words('上一局打出的牌收起来就发，不再洗匀。一起打出的牌常常又在一起，所以炸弹和同花顺比平时多得多。', 62),
      cards('♠9 ♥9 ♣9 ♦9 ♠9', 110, 190),
      cards('♥3 ♥4 ♥5 ♥6 ♥7', 350, 190),
      cards('♣J ♠J ♦J ♥J', 590, 190),
      words(`留住大的炸弹，最后两三手牌往往决定输赢。${SAME}`, 300),
    ]),
  ]),
  ...pages('06', [
    page('八张级牌，全是百搭', [
      words('不分花色，两副牌里的八张级牌都是百搭，可以当作大小王以外的任何牌。比如打8的一局：', 62),
      cards(levelCards, 180, 160, 68),
      words(
        `同点数的八张牌加上八张百搭，炸弹最多可以有16张。\n一手牌有几种读法时，按同花顺、炸弹、顺子、钢板、连对、三带二的顺序算。${SAME}`,
        262,
      ),
    ]),
  ]),
  ...pages('06', wildPictures, 'p_'),
})
