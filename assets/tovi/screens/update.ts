/*
 * Describes two windows for an app update: one offers the new version with a list of details, the
 * other shows the download and what to do after it. Neither can be closed from its title bar.
 * Progress stands in a bar and two separate texts, which other code has to keep in step by their
 * names.
 */
import { box, button, color, component, icon, label, list, loader, look, part, progress, text, type } from '../../kit'
import { overlay } from './frames'

const W = 620
const inner = 520

/**
 * The height of the text follows its words, since a detail may wrap over several lines.
 */
const detail = component(inner, 60, {
  children: [text('detail_txt', { x: 4, y: 4, w: inner - 8, size: 22, leading: 8, wrap: true, auto: 'height' })],
})

/** The window that offers a newer app. If the update is forced, there is no button to put it off. */
export const updateInfo = overlay(W, 424, {
  title: '发现新版本',
  close: false,
  controllers: { install_method: ['optional', 'forced'] },
  children: [
    list('info_list', { x: 50, y: 106, w: inner, h: 184, item: detail, scroll: 'vertical', select: 'none' }),
    button('cancel_btn', '以后再说', {
      x: 76,
      y: 314,
      w: 220,
      h: 68,
      kind: 'quiet',
      pages: { install_method: ['optional'] },
    }),
    button('update_btn', '立即更新', { x: 324, y: 314, w: 220, h: 68, on: { install_method: { forced: { x: 200 } } } }),
  ],
})

/**
 * Both icons show the same picture and differ only in name and x, so that each can be found by
 * itself.
 */
const appIcon = (name: string, x: number) =>
  loader(name, { url: 'tovi/art/app-icon.svg', x, y: 50, w: 56, h: 56, radius: 12 })

/**
 * The width keeps the second name inside the row (356 + 160 = 516 of 520), and a longer name is
 * cut with an ellipsis.
 */
const appName = (name: string, x: number) =>
  text(name, { text: '{appname=}', vars: true, x, y: 50, w: 160, h: 30, size: 22, bold: true, fit: 'ellipsis' })

/**
 * Takes the same x as the name above it, so that the two lines form one column.
 */
const step = (words: string, x: number) => label(words, { x, y: 78, h: 28, color: color.second })

/** What the phone asks for when the new app has been downloaded. */
const install = component(inner, 122, {
  children: [
    box({ ...look.trough, w: inner, h: 122 }),
    text('n38', {
      text: '下载完成后，安装{appname=}只需两步：',
      vars: true,
      x: 20,
      y: 8,
      w: 480,
      h: 36,
      color: color.second,
    }),
    appIcon('icon', 20),
    appName('appname_txt', 88),
    step('点击“安装”', 88),
    icon('next', { x: 240, y: 64, size: 28, color: color.second }),
    appIcon('icon_2', 288),
    appName('appname_txt_2', 356),
    step('点击“打开”', 356),
  ],
})

const permit = component(inner, 32, {
  children: [
    icon('info', { y: 4, size: 24, color: color.second }),
    label('若提示禁止安装未知应用，请在设置中允许后返回。', { x: 32, h: 32, size: type.tag, color: color.second }),
  ],
})

/**
 * The two texts under the bar line up with its ends: the percentage starts at 50, and the
 * right-aligned byte count ends at 320 + 250 = 570. They read 0% and 0B/0B until they are set.
 */
export const downloader = overlay(W, 452, {
  title: '正在下载新版本',
  close: false,
  children: [
    text('tip', {
      text: '下载时请保持网络畅通，不要离开游戏。',
      y: 92,
      w: W,
      h: 40,
      align: 'center',
      color: color.second,
    }),
    progress('process_bar', { x: 50, y: 148, w: inner, words: '' }),
    text('progress_percentage', {
      text: '0%',
      x: 50,
      y: 180,
      w: 120,
      h: 36,
      size: type.value,
      bold: true,
      color: color.won,
    }),
    text('progress_actual', { text: '0B/0B', x: 320, y: 180, w: 250, h: 36, align: 'right', color: color.second }),
    part('tip_1_comp', install, { x: 50, y: 234 }),
    part('tip_2_comp', permit, { x: 50, y: 376 }),
  ],
})
