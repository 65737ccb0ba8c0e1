/*
 * Builds one card for each moon phase and hands them to the shared month card window with two
 * titles and pictures. Each card is its own component, because its moon and name are fixed when it
 * is built.
 */
import { cell, label, moonDisc, part, ribbon, uiPackage, wide } from '../../kit'
import { across, cardsWindow, held, monthCard, PHASES } from '../month-cards'

/**
 * The page names are the Chinese words themselves, so `received` and any code that sets the page
 * must use the same strings.
 */
const daily = cell(80, 100, {
  controllers: { recive_reward: ['未领取', '已领取'] },
  received: { recive_reward: ['已领取'] },
})

/**
 * The names follow the order of `PHASES`, so a new or moved phase needs the same change in this
 * array. The two rewards stand at 12 and 98.
 */
const cards = PHASES.map((phase, i) =>
  monthCard(154, {
    children: [
      moonDisc(phase, { x: 67, y: 28, w: 56 }),
      label(['周卡', '月卡', '半年卡', '年卡'][i]!, { ...across, ...held.title, y: 90, h: 36, size: 24, bold: true }),
      label('立得', { ...across, ...held.second, y: 132, h: 26 }),
      [0, 1].map((n) => part(`reward_${n + 1}`, daily, { x: 12 + n * 86, y: 246, ...held.turned })),
      ribbon('txt_left_time', '剩余{times=7天}', { x: -8, y: -14, w: 180, vars: true, visible: false }),
    ],
  }),
)

export default uiPackage('actNewMonthCard', {
  Main: cardsWindow(
    { title: '超值月卡', hero: 'month-card' },
    { title: '会员卡', hero: 'member-card' },
    cards,
    // A player who still holds an old month card sees the button to that card here, which covers these words.
    label('买即得，天天领', { ...wide.way, y: 486, h: 40, size: 24, bold: true, align: 'center' }),
  ),
})
