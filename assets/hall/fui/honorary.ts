/*
 * Builds the badge that shows a player's title and the dialog that explains how titles are earned.
 * The colours in `inks` drive the whole badge: their count gives the controller's pages, the
 * text's colours and the number of background drawings. The dialog refers to the badge by its
 * address in this package.
 */
import {
  box,
  button,
  color,
  component,
  currencies,
  dialog,
  drawing,
  iconText,
  label,
  list,
  loader,
  look,
  part,
  progress,
  row,
  text,
  type,
  uiPackage,
} from '../../kit'

/** The colour of the words on the background of each title, from the lowest title up. */
const inks = ['#1B2E19', '#FFF3DC', '#F8FBF5', '#FFF6E6', '#26383B', '#4A2606', '#08332F', '#FFE9AE', '#1B2226']
/**
 * Indexes count from 0 but names from 1, so ground(0) is "bg_honoraryTitle_1". Pages, text colours
 * and drawings all get their names here and must stay equal.
 */
const ground = (i: number) => `bg_honoraryTitle_${i + 1}`

/**
 * The caller has to change the loader's url and the "ink" page together, or the words keep the
 * colour of another background.
 */
const title = component(160, 64, {
  // Each background is a page of "ink", so that code can choose the colour of the words by the background's address.
  controllers: { ink: inks.map((_, i) => `ui://honorary/${ground(i)}`) },
  children: [
    loader('load_bg', { url: `ui://honorary/${ground(0)}`, w: 160, h: 64 }),
    loader('load_star', { x: 48, y: 2, w: 64, h: 22 }),
    text('honoraryTitle_txt', {
      x: 25,
      y: 18,
      w: 112,
      h: 36,
      size: 22,
      bold: true,
      align: 'center',
      letterSpacing: 2,
      color: inks[0],
      on: { ink: Object.fromEntries(inks.map((ink, i) => [`ui://honorary/${ground(i)}`, { color: ink }])) },
    }),
  ],
})

const item = row(680, {
  h: 108,
  children: [
    loader('img_icon', { x: 12, y: 18, w: 72, h: 72 }),
    text('txt_name', { x: 104, y: 19, w: 360, h: 36, size: type.value, bold: true }),
    text('txt_desc', { x: 104, y: 57, w: 360, h: 30, color: color.second }),
    button('btn_recharge', '', { kind: 'price', icon: currencies.bean, x: 488, y: 26, w: 180, h: 56 }),
  ],
})

/**
 * The badge is looked up by address, so it needs the key HonoraryTitleComp in the export below.
 */
const rules = dialog(760, 530, {
  title: '称谓',
  children: [
    box({ ...look.felt, x: 40, y: 104, w: 680, h: 156 }),
    part('badge', 'ui://honorary/HonoraryTitleComp', { x: 56, y: 129, scale: 1.4 }),
    label('对局赢得积分，积分越高称谓越高', { x: 300, y: 126, w: 392, h: 30, color: color.second }),
    progress('process_bar', { x: 300, y: 169, w: 392, words: '积分 {value}/{max}' }),
    iconText('txt_left', {
      icon: 'ui://items/005',
      iconName: 'img_up',
      x: 300,
      y: 210,
      w: 392,
      size: type.body,
      align: 'left',
      color: color.won,
    }),
    list('list_item', { x: 40, y: 272, w: 680, h: 216, item, select: 'none', scroll: 'vertical' }),
  ],
})

/**
 * A further ink also needs a drawing: the tenth would ask for honor-10.svg.
 */
export default uiPackage('honorary', {
  ...Object.fromEntries(inks.map((_, i) => [ground(i), drawing(`hall/art/titles/honor-${i + 1}.svg`, 160, 64)])),
  ...Object.fromEntries(
    [1, 2, 3].map((n) => [`img_honoraryTitle_star_${n}`, drawing(`hall/art/titles/honor-star-${n}.svg`, 64, 22)]),
  ),
  HonoraryTitleComp: title,
  HonoraryTitleRuleComp: rules,
})
