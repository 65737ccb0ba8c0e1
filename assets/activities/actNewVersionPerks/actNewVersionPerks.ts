/*
 * Builds an update window with three day cards above a scrolling list of lines with jump buttons.
 * `c_days` removes the cards and gives their room to the list. Each day card is a separate
 * component, since its number and moon are built in.
 */
import { button, cell, color, list, part, row, rulesButton, text, uiPackage, wide, wideOffer } from '../../kit'
import { claimCard, dayCard } from '../claims'

const { x, w } = wide.content

/**
 * Names the icon and title inside a cell after its number, so the two cells of a card have
 * different names.
 */
const reward = (n: number) => cell(108, 84, { names: { icon: `loader_reward_${n}`, title: `txt_reward_${n}` } })

/**
 * With one reward, the second cell is hidden and the first moves from 14 to 73, the middle: (254 -
 * 108) / 2. The claim card's own changes are merged in, because this `on` would otherwise replace
 * them.
 */
const day = (number: number, moon: number) =>
  dayCard(254, 198, {
    day: number,
    moon,
    claim: 'button_get',
    controllers: { ctrl_reward_num: ['1', '2'] },
    children: [
      part('reward_1', reward(1), {
        x: 14,
        y: 46,
        on: { ...claimCard.turned.on, ctrl_reward_num: { 1: { x: 73 } } },
      }),
      part('reward_2', reward(2), { x: 132, y: 46, ...claimCard.turned, pages: { ctrl_reward_num: ['2'] } }),
    ],
  })

/**
 * The title stops 20 pixels before the button.
 */
const line = row(w, {
  h: 60,
  children: [
    text('title', { markup: true, x: 4, w: w - 120, h: 60 }),
    button('button_jump', '前往', { kind: 'second', small: true, x: w - 100, y: 5, w: 100, h: 46 }),
  ],
})

const days = ['comp_reward_1', 'comp_reward_2', 'comp_reward_3']

/**
 * On `none` the list starts at 100 instead of 312 and shows seven lines instead of four.
 */
export default uiPackage('actNewVersionPerks', {
  Main: wideOffer({
    title: '更新福利',
    hero: 'version-perks',
    controllers: { c_days: ['some', 'none'] },
    cards: days,
    children: [
      text('text_time', { ...wide.foot, y: 449, h: 30, align: 'center', color: color.second }),
      rulesButton('btn_rule', wide.rules),
      days.map((name, i) =>
        part(name, day(i + 1, [2, 5, 7][i]!), { x: x + i * 269, y: 100, pages: { c_days: ['some'] } }),
      ),
      list('listview', {
        x,
        y: 312,
        w,
        h: 4 * line.h,
        item: line,
        scroll: 'vertical',
        select: 'none',
        on: { c_days: { none: { y: 100, h: 7 * line.h } } },
      }),
    ],
  }),
})
