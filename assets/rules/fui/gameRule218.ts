/*
 * Draws the rule pages of one game as package items, from example hands and short texts. A page is
 * made of two rows of tiles, and a tile has a heading, a figure and mostly a line below it.
 * Figures are functions of the tile's width, so the same drawing centres itself in a wide or a
 * narrow tile. At the end `pages` turns each list into numbered items, so the order within a list
 * decides the names.
 */
import { cardPictures, color, icon, moonPhase, uiPackage } from '../../kit'
import { cards, type Figure, page, type Tile, words } from '../tiles'

/** The phase of the moon for each finishing place. */
const [FIRST, SECOND, THIRD, LAST] = [4, 3, 2, 1] as const
/**
 * These are moon phases, not finishing places: they run the other way, with 4 for the winner and 1
 * for the last.
 */
type Place = 1 | 2 | 3 | 4

/**
 * Shows a card going from one player to another: moon, arrow, card, arrow, moon. The offsets
 * mirror each other around the middle. In a tile 300 wide the moons stand at 36 and 220, which
 * leaves 36 pixels free on both sides.
 */
const handedOver =
  (from: Place, code: string, to: Place): Figure =>
  (w) => [
    moonPhase(from, { x: w / 2 - 114, y: 98, w: 44 }),
    [-64, 40].map((dx) => icon('next', { x: w / 2 + dx, y: 108, size: 24, color: color.second })),
    cards(code)(w),
    moonPhase(to, { x: w / 2 + 70, y: 98, w: 44 }),
  ]

/**
 * The winner is always the left moon, and 20 pixels lie between the two.
 */
const team =
  (partner: Place): Figure =>
  (w) => [moonPhase(FIRST, { x: w / 2 - 86, y: 80, w: 76 }), moonPhase(partner, { x: w / 2 + 10, y: 80, w: 76 })]

const SAME = '其余规则与经典翻簇相同。'

/**
 * The examples all belong to a hand in which 8 is the level. That is why the 8 is missing between
 * 7 and 9 in the first row and comes after the ace, and why the heart 8 is the wild card. In the
 * codes `*` stands before wild cards and `+` before the level card. The six pages become 218_01_01
 * to 218_01_06.
 */
const classic = [
  page(
    [
      [
        '怎么玩',
        words(
          '四人用两副牌，每人27张，坐在对面的是伙伴。最先出完牌的人和他的伙伴获胜。\n轮到自己时，出同一牌型里更大的牌，或者不要。\n其他人都不要，最后出牌的人重新出牌；他已经出完，就由伙伴出。',
        ),
      ],
    ],
    [
      [
        '从小到大（打8的一局）',
        cards('♠2 ♠3 ♠4 ♠5 ♠6 ♠7 ♠9 ♠10 ♠J ♠Q ♠K ♠A +♠8 小王 大王', 36),
        '每局有一个级数，这个点数的牌叫级牌，比A还大',
      ],
    ],
  ),
  page(
    [
      ['对子', cards('♠9 ♥9'), '两张点数相同的牌'],
      ['三张', cards('♥Q ♣Q ♦Q'), '三张点数相同的牌'],
      ['三带二', cards('♠J ♥J ♦J ♣3 ♠3'), '三张加一对，比三张的点数'],
    ],
    [
      ['顺子', cards('♠5 ♥6 ♣7 ♦8 ♠9'), '五张相连，A也可以当1'],
      ['连对', cards('♠4 ♥4 ♠5 ♦5 ♣6 ♥6'), '三个相连的对子'],
      ['钢板', cards('♠6 ♥6 ♣6 ♠7 ♥7 ♦7'), '两个相连的三张'],
    ],
  ),
  page(
    [
      ['4张炸弹', cards('♠K ♥K ♣K ♦K'), '大过所有普通牌型'],
      ['5张炸弹', cards('♠3 ♥3 ♣3 ♦3 ♠3'), '张数多的更大'],
      ['同花顺', cards('♥7 ♥8 ♥9 ♥10 ♥J'), '大过5张炸弹'],
    ],
    [
      ['6张以上的炸弹', cards('♠4 ♥4 ♣4 ♦4 ♠4 ♥4'), '大过同花顺，张数相同比点数'],
      ['天王炸', cards('大王 大王 小王 小王'), '四张王，没有更大的牌'],
    ],
  ),
  page(
    [['红桃级牌是百搭', cards('*♥8 *♥8', 88), '可以当作大小王以外的任何牌；单独出时，和其他级牌一样大']],
    [
      ['百搭补三张', cards('♠9 ♦9 *♥8'), '这里当作9'],
      ['百搭补同花顺', cards('♣3 ♣4 *♥8 ♣6 ♣7'), '这里当作梅花5'],
      ['百搭补炸弹', cards('♠K ♥K ♣K ♦K *♥8'), '这里当作K'],
    ],
  ),
  page(
    [
      ['进贡', handedOver(LAST, '♠A', FIRST), '末游把最大的牌给头游'],
      ['还贡', handedOver(FIRST, '♣3', LAST), '头游还一张10以内的牌'],
      ['抗贡', cards('大王 大王', 88), '有两张大王就不用进贡'],
    ],
    [
      ['升3级', team(SECOND), '头游和二游一队，赢4倍'],
      ['升2级', team(THIRD), '头游和三游一队，赢2倍'],
      ['升1级', team(LAST), '头游和末游一队，赢1倍'],
    ],
  ),
  page(
    [
      [
        '进贡的细则',
        words(
          '从第二局起，按上一局的名次进贡。百搭不用交，级牌不能还。\n最后两名是一队时，两人都要进贡：大的一张归头游，另一张归二游。',
        ),
      ],
    ],
    [
      [
        '输赢',
        words(
          '级数从2打到A。\n有加倍的场次，发牌后可以选择加倍或超级加倍，自己的输赢都会跟着翻倍。\n有的场次里，打出大炸弹会提高输赢的倍数，牌桌上看得到。\n输的金币不会超过身上有的。',
        ),
      ],
    ],
  ),
]

const newPartners = page(
  [['每局换伙伴', cards('♠7 ♠7', 88), '发牌时翻出一张明牌，拿到这两张牌的人这一局是伙伴']],
  [
    [
      '各算各的分',
      words(
        `两张明牌在同一个人手里，他就和坐在对面的人一队。\n每局都打2，不升级。打完约定的局数，分高的人获胜。\n${SAME}`,
      ),
    ],
  ],
)

const unshuffled = page(
  [
    [
      '牌不洗匀',
      words(`上一局打出的牌收起来就发，不再洗匀。\n一起打出的牌常常又在一起，炸弹和同花顺比平时多得多。\n${SAME}`),
    ],
  ],
  [
    ['炸弹更多', cards('♣J ♠J ♦J ♥J'), '一手牌常有好几个'],
    ['同花顺更多', cards('♥3 ♥4 ♥5 ♥6 ♥7'), '理牌时别拆散'],
    ['大的留到最后', cards('♠9 ♥9 ♣9 ♦9 ♠9 ♥9'), '最后几手决定输赢'],
  ],
)

/**
 * Every 8 from two decks: four suits, twice.
 */
const EIGHT = '*♠8 *♥8 *♣8 *♦8 *♠8 *♥8 *♣8 *♦8'

const eightWilds = page(
  [['八张级牌，全是百搭', cards(EIGHT, 88), '不分花色，都可以当作大小王以外的任何牌']],
  [
    ['同花顺', cards('♥10 *♠8 *♣8 ♥K ♥A', 36), '两张百搭当作红桃J和Q'],
    ['7张炸弹', cards('♠6 ♥6 ♣6 ♦6 *♥8 *♦8 *♠8', 36), '三张百搭当作6'],
  ],
)

/**
 * Two decks hold eight aces; with the eight wild cards that makes 16.
 */
const largestBomb: Tile = [
  '炸弹最多16张',
  cards(`♠A ♥A ♣A ♦A ♠A ♥A ♣A ♦A ${EIGHT}`, 36),
  '张数多的总是更大，只有天王炸能压住它',
]

const readings = page(
  [largestBomb],
  [['一手牌有几种读法时', words(`按同花顺、炸弹、顺子、钢板、连对、三带二的顺序算。\n${SAME}`)]],
)

/**
 * The second page of method '06' becomes '218_06_02'. Inserting a page renumbers those after it.
 * The prefix lets a page appear under a second name: 'p_218_06_01' stands beside '218_06_01',
 * where an equal key would replace it.
 */
const pages = (method: string, list: ReturnType<typeof page>[], prefix = '') =>
  Object.fromEntries(list.map((each, i) => [`${prefix}218_${method}_${String(i + 1).padStart(2, '0')}`, each]))

/**
 * The rules by play method: 1 is the classic one, 2 has new partners in every hand, 3 is unshuffled, 6 has eight wild
 * cards.
 */
export default uiPackage('gameRule218', {
  ...cardPictures,
  ...pages('01', classic),
  ...pages('02', [newPartners]),
  ...pages('03', [unshuffled]),
  ...pages('06', [eightWilds, readings]),
  ...pages('06', [eightWilds], 'p_'),
})
