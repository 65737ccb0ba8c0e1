/*
 * Builds a slim window for claiming the week card's coins: a light card with today's amount, a
 * line with the daily amount and one button. It has no controllers, so code only fills in the
 * named texts.
 */
import {
  amount,
  button,
  cardFace,
  color,
  label,
  offerUrl,
  picture,
  ribbon,
  slim,
  slimOffer,
  text,
  uiPackage,
} from '../../kit'

/**
 * A fixed face without controller pages, so its styles don't change while the window is open.
 */
const card = cardFace('ivory')

/**
 * The ribbon starts 8 pixels left of and above the card's ground, so it overlaps the corner.
 */
export default uiPackage('actNewFirstRechargeWeekCard', {
  Main: slimOffer({
    title: '首充周卡',
    hero: 'week-card',
    children: [
      card.ground({ x: 90, y: 350, w: 340, h: 112, corner: 16 }),
      picture(offerUrl('coins-2'), { x: 106, y: 360, w: 128, h: 96 }),
      label('今日可领', { ...card.second, x: 236, y: 359, w: 170, h: 28, bold: true, align: 'center' }),
      amount('txt_totalnum_1', { ...card.won, x: 236, y: 385, w: 170, high: 42 }),
      ribbon('txt_day', '第1天', { x: 82, y: 342 }),
      label('连领7天，每天', { x: 100, y: 470, w: 184, h: 32, align: 'right', color: color.second }),
      text('txt_totalnum_2', { x: 284, y: 470, w: 150, h: 32, bold: true, color: color.won }),
      button('btn_reward', '领取', { ...slim.button, y: 512 }),
    ],
  }),
})
