import {
  box,
  button,
  type Children,
  closeButton,
  component,
  heading,
  list,
  loader,
  look,
  part,
  plate,
  tabFace,
  uiPackage,
} from '../../kit'

const frame = (title: string, w: number, h: number, more: Children = null) =>
  component(w, h, { opaque: true, children: [plate({ w, h }), heading(title, { w }), more] })

/** A page of the rules; it scales to the item. */
const page = (w: number, h: number) => component(w, h, { children: loader('icon', { w, h, touchable: false }) })

export default uiPackage('gameRule', {
  /** All rules: a tab for each play method, and its pages below each other. */
  Main: component(1180, 680, {
    children: [
      part('bg', frame('游戏规则', 1180, 680, closeButton('btn_close', { x: 1142, y: -14 }))),
      box({ ...look.trough, x: 36, y: 100, w: 190, h: 454 }),
      list('list_tabBtn', {
        x: 41,
        y: 105,
        w: 180,
        h: 444,
        gap: 4,
        scroll: 'vertical',
        item: tabFace('', { w: 180, h: 64 }),
      }),
      button('btn_pictureRule', '图解规则', { kind: 'second', x: 36, y: 576, w: 190, size: 24 }),
      list('list_rule', {
        x: 250,
        y: 100,
        w: 896,
        h: 548,
        gap: 8,
        scroll: 'vertical',
        select: 'none',
        item: page(896, 520),
      }),
    ],
  }),

  /** What is special about one play method, in a few pictures. */
  PictureComp: component(980, 680, {
    children: [
      part('bg', frame('玩法图解', 980, 680)),
      list('list_image', {
        x: 42,
        y: 100,
        w: 896,
        h: 460,
        gap: 8,
        scroll: 'vertical',
        select: 'none',
        item: page(896, 420),
      }),
      button('btn_detail', '详细规则', { kind: 'quiet', x: 256, y: 580, w: 220 }),
      button('btn_know', '知道了', { x: 504, y: 580, w: 220 }),
      closeButton('btn_close', { x: 942, y: -14 }),
    ],
  }),
})
