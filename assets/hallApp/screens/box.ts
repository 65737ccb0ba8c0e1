/*
 * Builds the page on which a player picks the rules of a private room. The page stacks two
 * components on one sheet: the rule rows, whose tabs each drive a controller, and the row of ticks
 * below them. The mode controller also decides which tabs of the second row show and whether the
 * third can be pressed. The hall embeds the result by its package address.
 */
import { lacquerEntry } from '../../hallBase/entries'
import {
  box,
  button,
  type Children,
  color,
  component,
  flat,
  iconButton,
  label,
  look,
  part,
  placed,
  plate,
  screen,
  screenHead,
  tabFace,
  tabs,
  tick,
  type,
} from '../../kit'
import { ruleButton } from './rooms'

/**
 * The plate and both components on it take their position from here. The sheet ends at y 604,
 * above the rule button at 664.
 */
const SHEET = { x: 20, y: 104, w: 1074, h: 500 }
const [OPTION, ROW, LEFT] = [220, 77, 148]

const caption = (words: string, y: number) => label(words, { x: 40, y, h: 62, size: type.value, color: color.second })

/** The tabs for one rule of a private room. A button's name ends with the page that it chooses, as in "btn_mode1". */
function options(controller: string, row: number, titles: string[], name = controller): Children {
  // The index in the name equals the controller's page, so the order of the titles is part of the
  // contract: the third title of "mode" becomes btn_mode2 and page 2.
  const named = Object.fromEntries(titles.map((title, page) => [`btn_${name}${page}`, title]))
  return tabs(named, { x: LEFT, y: 27 + row * ROW, w: titles.length * OPTION + 6, controller })
}

const pages = (count: number) => Array.from({ length: count }, (_, page) => String(page))
const faded = { alpha: 0.4, touchable: false }

/**
 * The height is 27 + 5 * 77 = 412, one step for each of the five rows. Two sets of tabs share the
 * "round" controller but never show together; the second is named "hands" so that btn_round1 and
 * btn_hands1 stay distinct.
 */
const rules = component(SHEET.w, 412, {
  controllers: { mode: pages(3), round: pages(3), upLvl: pages(2), tipNum: pages(3), tuoguan: pages(4) },
  children: [
    ['玩法', '场数', '升级', '报牌', '托管'].map((words, row) => caption(words, 27 + row * ROW)),
    options('mode', 0, ['经典模式', '不洗牌', '团团转']),
    placed({ pages: { mode: ['0'] } }, options('round', 1, ['过6', '过10', '过14'])),
    placed({ pages: { mode: ['1', '2'] } }, options('round', 1, ['8局', '10局', '12局'], 'hands')),
    flat(options('upLvl', 2, ['双上升3', '双上升4'])).map((child) => ({
      ...child,
      on: { mode: { 1: faded, 2: faded } },
    })),
    options('tipNum', 3, ['实时展示', '报牌10张', '报牌7张']),
    options('tuoguan', 4, ['无托管', '15秒', '30秒', '60秒']),
  ],
})

const TICKS = { btn_Speech: '实时语音', btn_Lipai: '理牌', btn_jinggong: '进贡', btn_Ip: 'IP提示' }

/**
 * The row sits directly under the rules, at 104 + 412 = 516. The bubble's y of -80 lifts it over
 * the rules, and its small rotated box is centred at 544 + 461 + 9 = 1014, the same x as the
 * middle of the info button.
 */
const extras = component(SHEET.w, 62, {
  controllers: { showTips: pages(2) },
  children: [
    caption('其他', 0),
    Object.entries(TICKS).map(([name, title], column) =>
      tick(name, title, { x: LEFT + 14 + column * OPTION, y: 14, size: type.value, selected: name !== 'btn_Ip' }),
    ),
    iconButton('btn_Tips', 'info', { x: 988, y: 5, size: 52, kind: 'bare', button: { label: '说明' } }),
    placed({ x: 544, y: -80, pages: { showTips: ['1'] } }, [
      box({ fill: look.toast.fill, x: 461, y: 62, w: 18, h: 18, radius: 2, rotation: 45, pivot: [0.5, 0.5] }),
      box({ ...look.toast, touchable: true, radius: 18, w: 504, h: 72 }),
      label('勾选后，同桌有玩家IP相同时会提示大家', { w: 504, h: 72, align: 'center', color: color.ink }),
    ]),
  ],
})

export const boxEntry = {
  GameBoxEnterComp: component(screen.w, screen.h, {
    children: [
      screenHead('包厢', { back: 'btn_return' }),
      placed({ relations: [{ sides: ['center-center', 'middle-middle'] }] }, [
        box({ ...look.trough, x: 400, y: 21, w: 314, h: 62 }),
        part('btnTb', tabFace('翻簇', { w: 150 }), { x: 405, y: 26, selected: true }),
        part('btnSRTb', tabFace('三人翻簇', { w: 150 }), { x: 559, y: 26, ...faded }),
        plate(SHEET),
        part('comp_game218', rules, { x: SHEET.x, y: SHEET.y, start: { round: '1', tipNum: '1', tuoguan: '2' } }),
        part('comp_Other', extras, { x: SHEET.x, y: SHEET.y + 27 + 5 * ROW }),
      ]),
      lacquerEntry('btn_Join', '加入房间', 'dial', { x: 1120, y: 384 }),
      lacquerEntry('btn_Record', '对局记录', 'history', { x: 1120, y: 484 }),
      ruleButton,
      button('btn_Create', '创建房间', {
        x: 1010,
        y: 640,
        w: 330,
        h: 100,
        relations: [{ sides: ['right-right', 'bottom-bottom'] }],
      }),
    ],
  }),
}
