/*
 * Describes, as data, a window in which the player picks a way to pay and confirms it. The item
 * being bought stands above a scrolling list of rows, with the confirm button below. No tap is
 * handled here: the names of children and controller pages are what other code has to use to fill
 * and switch them.
 */
import {
  box,
  button,
  chosenFace,
  color,
  component,
  icon,
  label,
  list,
  loader,
  look,
  part,
  radius,
  text,
  type,
} from '../../kit'
import { overlay } from './frames'

const W = 620
/**
 * 50 + 520 + 50 = 620, so what stands at x 50 is centred.
 */
const inner = 520

/**
 * A chosen row is shown by `isSelect`, which swaps the empty ring for a filled one with a tick.
 * Both rings start at 468 and the tick at 473, because (34 - 24) / 2 = 5 centres it.
 */
const method = component(inner, 76, {
  as: 'button',
  controllers: { button: ['up', 'down'], recommend: ['yes', 'no'], isSelect: ['no', 'yes'] },
  children: [
    box({ ...look.rowLit, y: 3, w: inner, h: 70, pages: { isSelect: ['yes'] } }),
    loader('icon', { x: 18, y: 16, w: 44, h: 44 }),
    text('name', { x: 80, y: 0, w: 250, h: 76, size: type.value, bold: true, fit: 'ellipsis' }),
    box({ ...look.ribbon, radius: 8, x: 372, y: 24, w: 56, h: 28, pages: { recommend: ['yes'] } }),
    label('推荐', {
      x: 372,
      y: 24,
      w: 56,
      h: 28,
      size: type.tag,
      bold: true,
      align: 'center',
      pages: { recommend: ['yes'] },
    }),
    box({
      x: inner - 52,
      y: 21,
      w: 34,
      h: 34,
      radius: radius.pill,
      fill: 'rgba(5,10,11,.6)',
      line: '2px solid rgba(248,238,214,.42)',
      pages: { isSelect: ['no'] },
    }),
    box({ ...chosenFace, x: inner - 52, y: 21, w: 34, h: 34, radius: radius.pill, pages: { isSelect: ['yes'] } }),
    icon('check-bold', { x: inner - 47, y: 26, size: 24, color: color.ink, pages: { isSelect: ['yes'] } }),
  ],
})

const item = component(inner, 72, {
  children: [
    box({ ...look.trough, w: inner, h: 72 }),
    text('item_name_txt', { text: '{name=}', vars: true, x: 20, w: 320, h: 72, size: type.value, fit: 'ellipsis' }),
    text('cost_txt', {
      text: '{cost=0}元',
      vars: true,
      x: inner - 180,
      w: 160,
      h: 72,
      size: type.title,
      bold: true,
      align: 'right',
      color: color.won,
    }),
  ],
})

/**
 * At most three whole rows fit in the list (3 * 76 = 228 of 240), and further ones are reached by
 * scrolling.
 */
export const pay = overlay(W, 564, {
  title: '选择支付方式',
  close: 'close_btn',
  controllers: { methods: ['some', 'none'] },
  children: [
    part('item_des_comp', item, { x: 50, y: 104 }),
    label('暂时没有可用的支付方式', {
      y: 280,
      w: W,
      h: 40,
      align: 'center',
      color: color.second,
      pages: { methods: ['none'] },
    }),
    list('payment_list', { x: 50, y: 192, w: inner, h: 240, item: method, scroll: 'vertical', select: 'none' }),
    button('confirm_pay_btn', '确认支付', { x: 130, y: 456, w: 360, h: 72, size: type.title }),
  ],
})
