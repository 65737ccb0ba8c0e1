/*
 * Builds the task window: tabs at the side and a scrolling list of tasks, with a notice for an
 * empty list. The rows get their states and buttons from the shared claim helpers.
 */
import { cell, empty, list, nightDialog, part, progress, row, side, tabList, uiPackage } from '../../kit'
import { claimState, questButtons, questTitle } from '../claims'

const { x, w } = side.content

/**
 * Progress shows only on `open` and `claimable`. The page names must match those in `claimState`,
 * which the buttons use too.
 */
const taskRow = row(w, {
  h: 80,
  controllers: claimState,
  children: [
    part('cell', cell(150, 60, { names: { icon: 'item_icon', title: 'txt_count' } }), { y: 10 }),
    questTitle('txt_title', { x: 174, w: 256, h: 80 }),
    progress('progress', { x: 444, y: 27, w: 250, pages: { c_state: ['open', 'claimable'] } }),
    questButtons('去完成', '领 取', { x: w - 128, y: 14, w: 128, h: 50 }),
  ],
})

/**
 * Page 1 of `c_empty` adds the notice. The list has no pages and stays in place behind it.
 */
export default uiPackage('actTask', {
  Main: nightDialog(616, {
    title: '任务',
    hills: 284,
    controllers: { c_empty: ['0', '1'] },
    children: [
      tabList('list_switch', { x: 34, y: 34, w: 212, rows: 2, dot: 'n3' }),
      list('list_task', { x, y: 96, w, h: 479, item: taskRow, scroll: 'vertical', select: 'none' }),
      empty('暂无任务', { of: 'records', x, y: 200, w, pages: { c_empty: ['1'] } }),
    ],
  }),
})
