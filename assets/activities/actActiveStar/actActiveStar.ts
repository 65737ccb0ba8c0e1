/*
 * Builds the window of a daily activity offer and a small round progress badge for use elsewhere.
 * The window holds a scrolling list of quests, and each quest row holds two lists of reward cells,
 * one for today and one for tomorrow. Cells and rows are passed down as list items, so a change to
 * `rewardCell` shows in both lists. The footer swaps two buttons in one place through the
 * controller `recive_all`.
 */
import {
  box,
  breathe,
  button,
  color,
  component,
  doneMark,
  iconButton,
  label,
  list,
  loader,
  look,
  part,
  radius,
  row,
  text,
  type,
  uiPackage,
  wide,
  wideOffer,
} from '../../kit'
import { claimCard, claimed, claimState, fading, fadingPicture, questTitle } from '../claims'

const { x, w } = wide.content

/**
 * `when` is the only thing that differs between the cells for today and tomorrow. The ivory ground
 * lies over the hollow one and shows only on the page `claimable`, so it must stay before the
 * picture and texts, which would otherwise be covered.
 */
const rewardCell = (when: string) =>
  component(170, 68, {
    controllers: claimState,
    children: [
      claimCard.hollow({ w: 170, h: 68 }),
      box({ ...look.ivory, radius: radius.tab, w: 170, h: 68, pages: { c_state: ['claimable'] } }),
      loader('icon', { x: 14, y: 9, w: 50, h: 50, ...fadingPicture }),
      doneMark('reward', { x: 23, y: 18, pages: claimed }),
      label(when, { ...claimCard.second, x: 74, y: 2, h: 28 }),
      text('txt_count', {
        ...fading(claimCard.won),
        color: color.text,
        x: 74,
        y: 30,
        w: 90,
        h: 34,
        size: type.embedded,
        bold: true,
      }),
    ],
  })

/**
 * Shared by both reward lists of a row. The cells are centred in the row of 86 pixels: 9 + 68 + 9.
 * The list for today has room for two of them, 170 + 8 + 170 = 348, and the list for tomorrow for
 * one.
 */
const cells = { y: 9, h: 68, layout: 'row', gap: 8, align: 'right', scroll: 'none', select: 'none' } as const

const second = { size: type.embedded, color: color.second }

const questRow = row(w, {
  h: 86,
  controllers: claimState,
  children: [
    questTitle('rich_title', { y: 5, w: 330, h: 38, size: type.embedded }),
    text('txt_progress', { text: '{count=0}/{total=0}分钟', vars: true, ...second, y: 45, w: 330, h: 34 }),
    list('list_today', { ...cells, x: 252, w: 348, item: rewardCell('今日') }),
    list('list_tomorrow', { ...cells, x: 622, w: 170, item: rewardCell('明日') }),
  ],
})

/**
 * Both footer buttons take this whole rectangle, so their pages of `recive_all` must never
 * overlap. The tip about yesterday takes only y and h from it and sets its own x and w after the
 * spread.
 */
const foot = { x: 780, y: 464, w: 362, h: 72 }
const round = { radius: radius.pill }

/**
 * Three discs drawn over each other: dark track, gold disc, centre. The centre is inset by 7
 * pixels on each side (7 + 62 + 7 = 76), which leaves a gold band 7 pixels wide. The gold disc
 * must keep its name and its place between the other two.
 */
const ring = component(76, 76, {
  as: 'progress',
  children: [
    box({ ...round, w: 76, h: 76, fill: color.night, shadow: `0 0 0 2px ${color.blackLacquer}` }),
    box({ ...round, name: 'ring', w: 76, h: 76, fill: color.gold }),
    box({ ...round, x: 7, y: 7, w: 62, h: 62, fill: `radial-gradient(${color.mist},${color.deepFelt})` }),
  ],
})

/**
 * Takes the target out of the step, so that it names no child when `CircleProgressComp` uses it in
 * its transition `reward`.
 */
const { target: _, ...breath } = breathe('', 1.06)

export default uiPackage('actActiveStar', {
  ActiveStarComp: wideOffer({
    title: '活跃之星',
    hero: 'active-star',
    controllers: { recive_all: ['false', 'true'] },
    children: [
      iconButton('btn_rule', 'rule', { kind: 'bare', x: 340, y: 22, size: 56 }),
      list('list_quest', { x, y: 96, w, h: 343, item: questRow, scroll: 'vertical', select: 'none' }),
      label('明日可领', { x: 42, y: 460, h: 28, color: color.second }),
      text('txt_tomorrow_reward_count', {
        x: 42,
        y: 490,
        w: 148,
        h: 36,
        size: type.embedded,
        bold: true,
        color: color.won,
      }),
      button('btn_recive', '领取', { kind: 'second', small: true, x: 198, y: 470, w: 104 }),
      text('txt_yesterday_tip', {
        text: '昨日奖励{count=0}金币已到账',
        vars: true,
        ...foot,
        x,
        w: 410,
        size: type.embedded,
        color: color.second,
      }),
      button('btn_recive_all', '一键领取', { ...foot, pages: { recive_all: ['false'] } }),
      button('btn_all_done', '明日再来', { kind: 'quiet', ...foot, alpha: 0.6, pages: { recive_all: ['true'] } }),
    ],
  }),

  CircleProgressComp: component(76, 92, {
    pivot: [0.5, 0.5],
    transitions: { reward: { steps: [breath] } },
    children: [
      part('progress_circle', ring),
      loader('icon', { x: 15, y: 13, w: 46, h: 46 }),
      box({ ...round, x: 4, y: 62, w: 68, h: 28, fill: color.lacquer, shadow: `0 0 0 2px ${color.blackLacquer}` }),
      text('left_time', { x: 7, y: 62, w: 62, h: 28, size: 18, bold: true, align: 'center' }),
    ],
  }),
})
