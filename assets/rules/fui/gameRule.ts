/*
 * Lays out two windows for reading rules: one with tabs and a long list of pages, one with
 * pictures of a single play method. Both use the same kind of list, whose rows are empty picture
 * frames to be filled while the game runs.
 */
import { button, color, component, dialog, icon, list, loader, part, tabbed, tabList, uiPackage } from '../../kit'
import { PAGE } from '../tiles'

/**
 * A row is exactly as large as the list's view, so one page fills it, and 16 pixels divide it from
 * the next. The loader ignores touches.
 */
const pages = (name: string, x: number, virtual = false) =>
  list(name, {
    x,
    y: 104,
    ...PAGE,
    gap: 16,
    scroll: 'vertical',
    select: 'none',
    virtual,
    item: component(PAGE.w, PAGE.h, { children: loader('icon', { ...PAGE, touchable: false }) }),
  })

/**
 * In the picture window the two buttons stand centred: 232 pixels are free on the left, and 948 -
 * (486 + 230) = 232 on the right.
 */
export default uiPackage('gameRule', {
  /** All rules: a tab for each play method, and its pages below each other. */
  Main: component(tabbed.w, tabbed.h, {
    children: [
      part('bg', dialog(tabbed.w, tabbed.h, { title: '规则' })),
      tabList('list_tabBtn', { x: tabbed.tabs.x, y: tabbed.tabs.y, w: tabbed.tabs.w, rows: 4 }),
      button('btn_pictureRule', '图解', { kind: 'quiet', x: 36, y: 496, w: 172 }),
      pages('list_rule', tabbed.page.x, true),
      icon('down', { name: 'img_more', x: tabbed.page.x + PAGE.w / 2 - 14, y: 561, size: 28, color: color.second }),
    ],
  }),

  /** What is special about one play method, in pictures. */
  PictureComp: dialog(948, 676, {
    title: '图解',
    children: [
      pages('list_image', 40),
      button('btn_detail', '详细规则', { kind: 'quiet', x: 232, y: 578, w: 230 }),
      button('btn_know', '知道了', { x: 486, y: 578, w: 230 }),
    ],
  }),
})
