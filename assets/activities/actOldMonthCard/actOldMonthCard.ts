/*
 * Builds a single card component and uses it for every phase in the shared month card window. The
 * card holds all the moons, and `card_type` picks one, so code must set that controller on each
 * copy.
 */
import { cardFace, component, doneMark, loader, moonDisc, part, text, uiPackage } from '../../kit'
import { cardsWindow, held, monthCard, PHASES } from '../month-cards'

/**
 * Tied to the `face` controller, which the daily reward below declares with a felt and an ivory
 * page.
 */
const face = cardFace({ face: ['ivory'] })
const words = { x: 54, w: 112, h: 28 } as const

/**
 * The picture fades and the mark appears on the same page of `c_received`.
 */
const daily = component(170, 60, {
  controllers: { face: ['felt', 'ivory'], c_received: ['0', '1'] },
  children: [
    face.hollow({ w: 170, h: 60 }),
    loader('icon', { x: 4, y: 7, w: 46, h: 46, on: { c_received: { 1: { alpha: 0.45 } } } }),
    doneMark('img_recive', { x: 11, y: 14, pages: { c_received: ['1'] } }),
    text('txt_name', { ...words, ...face.title, y: 3, bold: true }),
    text('txt_time', { ...words, ...face.second, y: 29 }),
  ],
})

/**
 * The `card_type` pages are the phases as strings, not their positions, and each moon shows on the
 * page of its phase. The two rewards stand one above the other at 236 and 300.
 */
const card = monthCard(149, {
  controllers: { card_type: PHASES.map(String) },
  children: [
    PHASES.map((phase) => moonDisc(phase, { x: 18, y: 20, w: 32, pages: { card_type: [String(phase)] } })),
    text('title', { ...held.title, x: 56, y: 18, w: 124, h: 36, size: 22, bold: true }),
    loader('icon', { x: 25, y: 52, w: 140, h: 100 }),
    [0, 1].map((n) => part(`reward_${n + 1}`, daily, { x: 10, y: 236 + n * 64, ...held.turned })),
  ],
})

/**
 * Only the length of `PHASES` matters here, as the same card is repeated.
 */
export default uiPackage('actOldMonthCard', {
  Main: cardsWindow(
    { title: '会员卡', hero: 'member-card' },
    { title: '超值月卡', hero: 'month-card' },
    PHASES.map(() => card),
  ),
})
