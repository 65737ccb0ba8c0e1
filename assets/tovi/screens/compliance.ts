/*
 * Builds the panel that lists device permissions and asks for consent to the agreements.
 * `scenePanel` supplies the background and the title, and this module adds a scrolling list of
 * `permission` rows, the `consent` line and two buttons. The "channel" controller of `consent`
 * decides whether there is a frame to tick, and moves the words right to make room for it.
 */
import {
  box,
  button,
  chosenFace,
  color,
  component,
  group,
  icon,
  label,
  linkedText,
  list,
  loader,
  look,
  part,
  radius,
  text,
  type,
} from '../../kit'
import { scenePanel } from './frames'

const W = 680
const margin = 44
/**
 * 680 - 2 * 44 = 592. Rows, consent and buttons share this width, so they line up on both sides.
 */
const inner = W - 2 * margin

/**
 * The separator is the last pixel of the 84 and starts at 74, in line with the words. Its
 * controller lets a single row go without it.
 */
const permission = component(inner, 84, {
  controllers: { separator: ['shown', 'hidden'] },
  children: [
    box({ x: 4, y: 16, w: 52, h: 52, radius: radius.pill, fill: 'rgba(248,238,214,.1)' }),
    loader('img', { x: 16, y: 28, w: 28, h: 28, color: color.won }),
    text('title', { text: '设备权限', x: 74, y: 12, w: inner - 80, h: 32, size: 22, bold: true }),
    text('description', { x: 74, y: 44, w: inner - 80, h: 28, size: type.body, color: color.second, fit: 'shrink' }),
    box({ ...look.row, x: 74, y: 83, w: inner - 74, h: 1, pages: { separator: ['shown'] } }),
  ],
})

/**
 * Has the size of the empty frame in `consent` and is placed at the same spot, so it covers the
 * frame exactly. No page of "channel" hides it.
 */
const ticked = component(34, 34, {
  children: [
    box({ ...chosenFace, radius: radius.tick, w: 34, h: 34 }),
    icon('check-bold', { x: 5, y: 5, size: 24, color: color.ink }),
  ],
})

/** The question for consent. Without a box to tick, its words stand in the middle. */
const consent = component(inner, 44, {
  opaque: true,
  controllers: { channel: ['plain', 'ticked'] },
  children: [
    group('words', { on: { channel: { ticked: { x: 23 } } } }),
    box({
      x: 3,
      y: 5,
      w: 34,
      h: 34,
      fill: 'rgba(5,10,11,.6)',
      radius: radius.tick,
      line: '2px solid rgba(248,238,214,.42)',
      pages: { channel: ['ticked'] },
    }),
    part('check_img', ticked, { x: 3, y: 5, touchable: false }),
    linkedText(
      [
        [
          '我已阅读并同意',
          ['user_agreement_btn', '用户服务协议'],
          '、',
          ['privacy_btn', '隐私政策'],
          '和',
          ['child_privacy_btn', '儿童隐私政策'],
        ],
      ],
      { x: 21, y: 7, group: 'words' },
    ),
  ],
  transitions: { click: { steps: [{ from: { alpha: 0.35 }, to: { alpha: 1 }, for: 0.3 }] } },
})

/**
 * With `close` and `service` off, neither of those buttons is drawn. The two at the bottom fill
 * the inner width: 190, a gap of 24, then 378, which makes 592.
 */
export const compliance = scenePanel({
  title: '欢迎来到翻簇',
  w: W,
  h: 626,
  close: false,
  service: false,
  children: [
    label('为了正常提供服务，我们会使用以下设备权限：', { x: margin, y: 92, h: 40, color: color.second }),
    list('permission_item_list', {
      x: margin,
      y: 138,
      w: inner,
      h: 296,
      item: permission,
      scroll: 'vertical',
      select: 'none',
    }),
    part('permission_check_comp', consent, { x: margin, y: 452 }),
    button('disagree_btn', '不同意', { x: margin, y: 518, w: 190, h: 68, kind: 'quiet' }),
    button('agree_btn', '同意并继续', { x: margin + 214, y: 518, w: inner - 214, h: 68 }),
  ],
})
