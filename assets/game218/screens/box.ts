import {
  avatar,
  box,
  button,
  cardFace,
  closeButton,
  color,
  component,
  dialog,
  doneMark,
  icon,
  label,
  look,
  number,
  part,
  picture,
  placed,
  radius,
  row,
  screen,
  stretched,
  text,
  turnUp,
  type,
} from '../../kit'
import { rabbit } from './start'
import { pinned } from './table'

const VIEWS = [0, 1, 2, 3]
const inMiddle = { relations: pinned('center-center', 'middle-middle') }

/** If only one of the buttons "invite" and "start" is shown, it stands here, in the middle. */

const ALONE = { x: 571 }

/**
 * The page `start` shows both buttons, `invite` and `onlystart` show one each, and `hideAll` shows
 * neither. The pair reaches from 450 to 914, with its middle at 682. Alone at 571, the invite
 * button has its middle at 684 and the start button at 682, so one x suits both.
 */
export const boxTable = {
  BoxTableComp: component(screen.w, screen.h, {
    controllers: { cState: ['invite', 'start', 'hideAll', 'onlystart'] },
    children: [
      rabbit({ cState: ['invite', 'start', 'onlystart'] }),
      placed(inMiddle, [
        button('btn_invite', '邀请好友', {
          kind: 'second',
          icon: 'people',
          x: 450,
          y: 492,
          w: 226,
          h: 72,
          pages: { cState: ['invite', 'start'] },
          on: { cState: { invite: ALONE } },
        }),
        button('btn_start', '开始', {
          x: 692,
          y: 492,
          w: 222,
          h: 72,
          size: type.title,
          pages: { cState: ['start', 'onlystart'] },
          on: { cState: { onlystart: ALONE } },
        }),
      ]),
    ],
  }),
}

// The window with the scores of the last hand and of all hands so far.

const RECORD = { w: 760, h: 540, inner: 680 }
const LAST = { x: 340, w: 140, align: 'right' } as const
const TOTAL = { x: 510, w: 146, align: 'right' } as const

/**
 * `isOwn` is settled when the layout is built, not by a controller. It makes the name bold and
 * adds the lit background, which comes first so that it lies behind the words.
 */
const scoreRow = (isOwn: boolean) =>
  row(RECORD.inner, {
    h: 64,
    controllers: { result: ['won', 'other'] },
    children: [
      isOwn && box({ ...look.rowLit, w: RECORD.inner, h: 64 }),
      text('userName', { x: 24, w: 300, h: 64, size: type.value, bold: isOwn, fit: 'ellipsis' }),
      number('lastScore', { ...LAST, h: 64, high: 22, color: color.second }),
      number('totalScore', {
        ...TOTAL,
        h: 64,
        high: 28,
        color: color.won,
        on: { result: { other: { color: color.second } } },
      }),
    ],
  })

/**
 * A part's name follows the view and its height follows the line, so `player2` is in the second
 * row, at 40 + 64 = 104. The last row ends at 296, the component's height, which must change along
 * with the rows.
 */
const scores = component(RECORD.inner, 296, {
  children: [
    label('玩家', { x: 24, h: 36, color: color.second }),
    label('上局得分', { ...LAST, h: 36, color: color.second }),
    label('总分', { ...TOTAL, h: 36, color: color.second }),
    // The partners' rows stand next to each other.
    [0, 2, 1, 3].map((view, line) => part(`player${view}`, scoreRow(view === 0), { y: 40 + 64 * line })),
  ],
})

const FACTS = { txt_BoxId: '房间号', txt_Round: '局数', txt_PlayMode: '玩法', txt_level: '升级' }

/**
 * Four columns of 170 fill the inner width of 680, and each text of 150 keeps 10 free on both
 * sides. The order of the keys in `FACTS` is the order of the columns.
 */
const facts = component(RECORD.inner, 88, {
  children: [
    box({ ...look.trough, w: RECORD.inner, h: 88 }),
    Object.entries(FACTS).map(([name, words], column) =>
      placed({ x: 170 * column + 10 }, [
        label(words, { y: 12, w: 150, h: 26, size: type.label, align: 'center', color: color.second }),
        text(name, { y: 40, w: 150, h: 36, size: type.value, bold: true, align: 'center' }),
      ]),
    ),
  ],
})

/**
 * The inner parts are 680 wide in a window of 760, hence x = 40. The scores take 96 to 392, the
 * facts 412 to 500, and 40 stay free below.
 */
const record = component(RECORD.w, RECORD.h, {
  children: [
    part('frame', dialog(RECORD.w, RECORD.h, { title: '战绩', close: 'closeButton' })),
    part('recordComp', 'ui://gBox/RecordComp', { x: 40, y: 96 }),
    part('explainComp', 'ui://gBox/BoxRoomInfoComp', { x: 40, y: 412 }),
  ],
})

// The window where the players vote on whether the private room is dissolved.

const VOTE = { w: 820, h: 404 }
const MARK = { x: 62, y: 20, w: 50, h: 50 }
const agreed = { state: ['agreed'] }
const voteCard = cardFace(agreed)

/**
 * Each page shows one of three marks in the same circle: the dashed ring, the cross or the done
 * mark. The text `state` and the controller `state` are separate things that share a name.
 */
const voter = component(173, 172, {
  controllers: { state: ['waiting', 'refused', 'agreed'] },
  children: [
    voteCard.ground({ w: 173, h: 172, corner: 20 }),
    box({ ...MARK, radius: radius.pill, line: '3px dashed rgba(248,238,214,.45)', pages: { state: ['waiting'] } }),
    placed({ pages: { state: ['refused'] } }, [
      box({ ...MARK, radius: radius.pill, fill: look.ribbon.fill }),
      icon('close-bold', { x: 73, y: 31, size: 28 }),
    ]),
    doneMark('done', { x: MARK.x, y: MARK.y, size: MARK.w, pages: agreed }),
    text('userName', {
      ...voteCard.title,
      x: 10,
      y: 82,
      w: 153,
      h: 34,
      size: type.value,
      bold: true,
      align: 'center',
      fit: 'ellipsis',
    }),
    text('state', { ...voteCard.note, color: color.second, x: 10, y: 120, w: 153, h: 30, align: 'center' }),
  ],
})

/**
 * The frame gets no close button; `btn_close` appears on the page `decided`, after the two choices
 * are gone. Cards of 173 at steps of 189 leave gaps of 16, and the fourth ends at 780, 40 from the
 * edge.
 */
const vote = dialog(VOTE.w, VOTE.h, {
  title: '解散房间',
  close: false,
  controllers: { state: ['vote', 'decided'] },
  children: [
    VIEWS.map((view) => part(`player${view}`, voter, { x: 40 + 189 * view, y: 104 })),
    placed({ y: 306, pages: { state: ['vote'] } }, [
      button('disagree', '不同意', { kind: 'quiet', x: 160, w: 240 }),
      button('agree', '解散', { kind: 'danger', x: 420, w: 240 }),
    ]),
    placed({ pages: { state: ['decided'] } }, [
      label('等待其他玩家选择，超时视为同意', { y: 306, w: VOTE.w, h: 64, align: 'center', color: color.second }),
      closeButton('btn_close', { x: VOTE.w - 38, y: -14 }),
    ]),
  ],
})

export const boxWindows = { BoxRecordComp: record, RecordComp: scores, BoxRoomInfoComp: facts, BoxDissolveComp: vote }

// The window with the total scores after the last hand of a private room.

const finalCard = cardFace({ result: ['won'] })

/**
 * In `totalScore` the `color` comes after the spread of `finalCard.won`, so it replaces a colour
 * set there; the order matters.
 */
const finalist = component(200, 312, {
  pivot: [0.5, 0.5],
  controllers: { result: ['other', 'won'] },
  children: [
    finalCard.ground({ w: 200, h: 312 }),
    part('headIcon', component(100, 100, { children: avatar('icon', { size: 100 }) }), { x: 50, y: 24 }),
    text('name', {
      ...finalCard.title,
      x: 12,
      y: 138,
      w: 176,
      h: 34,
      size: type.value,
      bold: true,
      align: 'center',
      fit: 'ellipsis',
    }),
    text('id', { ...finalCard.second, x: 12, y: 173, w: 176, h: 28, align: 'center' }),
    finalCard.line({ x: 20, y: 214, w: 160 }),
    number('totalScore', {
      ...finalCard.won,
      color: color.second,
      x: 14,
      y: 226,
      w: 172,
      h: 66,
      high: 42,
      align: 'center',
    }),
  ],
})

const MOON = { w: 460, h: 460 }
const WORD = { x: 111, y: 58, w: 238, h: 109 }
const PALE = '#DDE6DC'
/**
 * Ties a picture to one page of `ctrl_isDraw` and to the disc `moon`, which `show` slides up.
 */
const outcome = (page: string) => ({ pages: { ctrl_isDraw: [page] }, group: 'moon' })

/**
 * Within each pair the cards have a gap of 16, and between the pairs it is 40. `win` turns up the
 * first pair and `loss` the second. In `show` everything fades in within 0.1 seconds, while the
 * moon takes 0.4 seconds to rise by 160.
 */
const standings = component(screen.w, screen.h, {
  controllers: { ctrl_isDraw: ['win', 'draw', 'loss'] },
  children: [
    box({ w: screen.w, h: screen.h, fill: 'rgba(4,26,29,.55)', relations: stretched }),
    placed(inMiddle, [
      placed({ x: 452, y: 34 }, [
        box({ ...look.fullMoon, name: 'moon', touchable: false, ...MOON, fill: '#0B1E22' }),
        placed(outcome('win'), [
          box({ ...look.fullMoon, ...MOON }),
          picture('kit/art/title-win.svg', { ...WORD, color: color.ink }),
        ]),
        placed(outcome('draw'), [
          box({ ...MOON, radius: radius.pill, line: '7px solid #F4E4BD' }),
          label('平局', { ...WORD, y: 38, h: 150, size: 112, bold: true, align: 'center', color: PALE }),
        ]),
        placed(outcome('loss'), [
          picture('game218/art/crescent-thin.svg', { x: -95, y: -95, w: 650, h: 650 }),
          picture('kit/art/title-lose.svg', { ...WORD, color: PALE }),
        ]),
      ]),
      [246, 462, 702, 918].map((x, place) => part(`player${place}`, 'ui://gEnd/PlayerComp', { x, y: 236 })),
      button('btn_Exit', '退出', { kind: 'quiet', x: 366, y: 600, w: 170, h: 72 }),
      button('share', '分享', { kind: 'second', icon: 'share', x: 552, y: 600, w: 190, h: 72 }),
      button('continue', '继续', { x: 758, y: 596, w: 240, h: 80, size: 34 }),
    ]),
  ],
  transitions: {
    show: {
      steps: [
        { for: 0.1, from: { alpha: 0 }, to: { alpha: 1 } },
        { target: 'moon', for: 0.4, from: { dy: 160 }, to: { dy: 0 }, ease: 'quartOut' },
      ],
    },
    win: { steps: turnUp(['player0', 'player1'], 0.4, 0.24) },
    loss: { steps: turnUp(['player2', 'player3'], 0.4, 0.24) },
  },
})

export const boxStandings = { FriendEndResultComp: standings, PlayerComp: finalist }
