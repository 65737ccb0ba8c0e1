/*
 * Builds the screens about VIP levels: the main page, two previews, the banner for new points and
 * the marquee for a VIP's login. They are plain component definitions, gathered in one exported
 * map. The main page is made of a bar of level tabs above three cards, and its controllers follow
 * whether the privileges are frozen and whether the level shown has been reached. The marquee
 * takes its colours and its picture from one table, by type.
 */
import type { ComponentDef, RelationDef } from '../../src/platform/ui/package'
import {
  box,
  button,
  cardFace,
  color,
  component,
  dialog,
  haze,
  icon,
  label,
  list,
  loader,
  look,
  markedUp,
  night,
  number,
  onPages,
  picture,
  placed,
  plate,
  progress,
  radius,
  ribbon,
  row,
  screen,
  screenHead,
  tabFace,
  text,
  type,
} from '../kit'
import { sceneHolder, selfHead } from './dress-up'

/** Keeps a child's left and upper edge at the same distance from the window's middle, even if the child grows. */
const middle: RelationDef[] = [{ sides: ['left-center', 'top-middle'] }]
/**
 * Follows the window's middle sideways only, so the progress at the top keeps its distance from
 * the upper edge.
 */
const top: RelationDef[] = [{ sides: ['center-center'] }]

/**
 * Makes a tab with an icon above its title. The tabs are 87 wide because fifteen of them fill the
 * list's 1305 exactly.
 */
function levelTab(): ComponentDef {
  const tab = tabFace('', {
    w: 87,
    h: 100,
    size: type.label,
    dot: 'img_redTips',
    children: loader('icon', { x: 11.5, y: 4, w: 64, h: 64 }),
  })
  // Only the title moves. The icon ends at 4 + 64 = 68, and the title starts there. Other children
  // get an empty object and stay where they are.
  const placeOf = (name?: string) => (name === 'title' ? { y: 68, h: 26, x: 2, w: 83 } : {})
  // The new place is spread after the child, so it wins over the one from tabFace.
  return { ...tab, children: tab.children.map((child) => ({ ...child, ...placeOf(child.name) })) }
}

/**
 * A square in the middle of a row: (76 - 32) / 2 = 22.
 */
const mark = { y: 22, w: 32, h: 32, radius: radius.tick }

/**
 * "kind" tells a new privilege from a raised one. Both marks lie in the same square, so the
 * description starts at 48 in either case. It ends at 384, 10 before the preview button.
 */
const privilege = row(480, {
  h: 76,
  controllers: { kind: ['new', 'raised'] },
  children: [
    placed({ pages: { kind: ['new'] } }, [
      box({ ...mark, fill: look.ribbon.fill }),
      label('新', { y: 22, w: 32, h: 32, size: 18, bold: true, align: 'center' }),
    ]),
    placed({ pages: { kind: ['raised'] } }, [
      box({ ...mark, fill: 'rgba(127,207,186,.16)' }),
      icon('up', { x: 5, y: 27, size: 22, color: '#9FE0CC' }),
    ]),
    text('txt_desc', { x: 48, w: 336, h: 76, size: 22, ...markedUp }),
    button('btn_icon', '预览', { kind: 'quiet', small: true, x: 394, y: 14, w: 86 }),
  ],
})

/** A card with the rewards of a pack. */
function pack(title: string, rewards: string, face: 'ivory' | 'felt') {
  // The item and the texts around it take their colours from this one face, so they stay readable
  // on the card's ground.
  const card = cardFace(face)
  // Two items and a gap fill the list's width, 2 * 158 + 12 = 328, and two rows its height, 2 *
  // 132 + 12 = 276. The list only has to scroll from the fifth reward on.
  const item = component(158, 132, {
    children: [
      card.hollow({ w: 158, h: 132 }),
      loader('loader_icon', { x: 24, y: 14, w: 110, h: 72 }),
      text('txt_count', { ...card.won, x: 6, y: 90, w: 146, h: 32, size: 22, bold: true, align: 'center' }),
    ],
  })
  // Returns a bare list of children, not a component, so the page can add its own buttons beside
  // them within the same placement. `title` and `rewards` are the names of the children, not words
  // to show.
  return [
    card.ground({ w: 376, h: 484 }),
    text(title, { ...card.title, x: 78, y: 26, w: 220, h: 38, size: type.value, bold: true, align: 'center' }),
    list(rewards, {
      x: 24,
      y: 88,
      w: 328,
      h: 276,
      item,
      layout: 'wrap',
      gap: 12,
      align: 'center',
      valign: 'middle',
      scroll: 'vertical',
      select: 'none',
    }),
  ]
}

/**
 * Shared by the buttons under both packs. It starts 28 below the list, which ends at 88 + 276 =
 * 364.
 */
const action = { x: 24, y: 392, w: 328 }

/**
 * When "frozen" is "yes", the level's icon turns grey and a lock with a notice replaces the
 * progress bar. "reach" chooses between two reward buttons in the same place, one to take the pack
 * and one that points to a higher level. The note on the buy button is limited to the button's
 * pages "up" and "down", so it disappears in any other state.
 */
const page = component(screen.w, screen.h, {
  opaque: true,
  controllers: { frozen: ['no', 'yes'], reach: ['held', 'ahead'] },
  children: [
    haze(),
    screenHead('贵族', { back: 'btn_close' }),
    button('btn_rule', '规则', {
      kind: 'quiet',
      icon: 'rule',
      size: type.value,
      x: 1218,
      y: 22,
      w: 126,
      h: 60,
      relations: [{ sides: ['right-right'] }],
    }),
    placed({ relations: top }, [
      loader('loader_vip_icon', { x: 274, y: 10, w: 88, h: 88, on: onPages({ frozen: ['yes'] }, { grayed: true }) }),
      text('txt_vip_desc', { x: 380, y: 16, w: 520, h: 32, size: 22, bold: true }),
      progress('vip_progress', { x: 380, y: 58, w: 520, pages: { frozen: ['no'] } }),
      placed({ pages: { frozen: ['yes'] } }, [
        icon('lock', { name: 'img_progress_locked', x: 380, y: 57, size: 28, color: color.off }),
        text('img_freeze', { text: '贵族特权已冻结', x: 416, y: 56, w: 300, h: 30, color: color.off }),
      ]),
      button('btn_goto_recharge', '去充值', { kind: 'second', x: 932, y: 22, w: 160 }),
    ]),
    placed({ relations: middle }, [
      box({ ...look.trough, x: 20, y: 120, w: 1324, h: 110 }),
      list('list_switch', { x: 29.5, y: 125, w: 1305, h: 100, layout: 'row', item: levelTab(), select: 'single' }),
      placed({ x: 20, y: 260 }, [
        plate({ w: 528, h: 484 }),
        text('txt_title_1', { y: 26, w: 528, h: 38, size: type.value, bold: true, align: 'center' }),
        list('list_vip_desc', { x: 24, y: 82, w: 480, h: 379, item: privilege, scroll: 'vertical', select: 'none' }),
      ]),
      placed({ x: 572, y: 260 }, [
        pack('txt_title_2', 'list_free', 'ivory'),
        button('btn_reward', '领取', { ...action, pages: { reach: ['held'] } }),
        button('btn_reward_ahead', '升级领取', { ...action, kind: 'second', pages: { reach: ['ahead'] } }),
      ]),
      placed({ x: 968, y: 260 }, [
        pack('txt_title_3', 'list_discount', 'felt'),
        ribbon('txt_percent', '', { x: -6, y: 14 }),
        button('btn_buy', '', {
          ...action,
          kind: 'price',
          children: text('txt_desc', {
            text: '限购1次',
            x: 232,
            w: 84,
            h: 64,
            size: 22,
            align: 'right',
            color: color.second,
            pages: { button: ['up', 'down'] },
          }),
        }),
      ]),
    ]),
  ],
})

/**
 * The head is centred on the dialog: 155 + 75 = 230, half of 460.
 */
const framePreview = dialog(460, 420, {
  children: [
    night({
      x: 22,
      y: 22,
      w: 416,
      h: 296,
      low: true,
      hills: 84,
      behind: box({ ...look.fullMoon, shadow: '0 0 30px rgba(250,232,190,.3)', x: 88, y: 22, w: 240, h: 240 }),
    }),
    selfHead('head', 155, 90, 150),
    text('txt_name', { x: 30, y: 344, w: 400, h: 46, size: type.button, bold: true, align: 'center', ...markedUp }),
  ],
})

/**
 * The order matters: the dark box is at the bottom and grows with the window, the scene covers it,
 * and the heading and the name come last so that the scene can't hide them. The name keeps its
 * distance from the lower edge.
 */
const scenePreview = component(screen.w, screen.h, {
  opaque: true,
  children: [
    box({ fill: color.night, w: screen.w, h: screen.h, relations: [{ sides: ['width', 'height'] }] }),
    sceneHolder,
    screenHead('预览', { back: 'btn_close' }),
    text('txt_name', {
      x: 382,
      y: 656,
      w: 600,
      h: 60,
      size: type.main,
      bold: true,
      align: 'center',
      relations: [{ sides: ['center-center', 'bottom-bottom'] }],
    }),
  ],
})

/**
 * The banner that counts new VIP points up. It is only 64 pixels high, so that it covers nothing of the window for
 * rewards, which is often open at the same time.
 */
const banner = component(800, 64, {
  children: [
    box({ ...look.panel, w: 800, h: 64 }),
    loader('loader_vip', { x: 16, y: -18, w: 84, h: 84, pivot: [0.5, 0.5] }),
    text('txt_desc', { x: 112, w: 376, h: 64, size: 22, bold: true, ...markedUp }),
    progress('score_progress', { x: 504, y: 19, w: 272 }),
  ],
  transitions: {
    levelUp: {
      steps: [{ target: 'loader_vip', from: { scale: 1 }, to: { scale: 1.2 }, for: 0.15, repeat: 1, yoyo: true }],
    },
  },
})

/** The colours of the three marquees that announce a VIP's login: green, red and ivory. */
const logins = [
  { fill: '#2F8478,#14493F', line: '#7FCFBA', words: color.text, level: '#08332F' },
  { fill: '#C93A28,#7E1812', line: '#F3C05C', words: color.text, level: color.lightGold },
  { fill: '#FFFDF2,#EBD8AB', line: '#FFFDF2', words: color.ink, level: color.red },
]

/**
 * Makes an "on" for the controller "type", whose pages count from 1 while the array counts from 0.
 * For the words it gives { type: { 1: { color: color.text }, 2: { color: color.text }, 3: { color:
 * color.ink } } }. The callback also gets the number, which the picture needs for its file name.
 */
const byType = <T>(values: (login: (typeof logins)[number], type: number) => T) => ({
  type: Object.fromEntries(logins.map((login, i) => [i + 1, values(login, i + 1)])),
})

/**
 * The pages must match the entries of `logins`: a fourth login needs a page "4" and a picture
 * vip-login-4.svg. In "show" the marquee fades and slides in from 240 to the right within 0.3
 * seconds, rests until 2.3, then leaves to the left and is gone at 2.6.
 */
const marquee = component(340, 88, {
  controllers: { type: ['1', '2', '3'] },
  children: [
    box({
      name: 'loader_bg',
      x: 44,
      y: 18,
      w: 296,
      h: 56,
      on: byType(({ fill, line }) => ({
        style: { fill: `linear-gradient(180deg,${fill})`, radius: radius.pill, line: `1.5px solid ${line}` },
      })),
    }),
    picture('', { w: 88, h: 88, on: byType((_, type) => ({ url: `hall/art/vip/vip-login-${type}.svg` })) }),
    number('level', {
      x: 24,
      y: 33,
      w: 40,
      h: 40,
      high: 25,
      align: 'center',
      on: byType(({ level }) => ({ color: level })),
    }),
    text('name', {
      x: 96,
      y: 18,
      w: 222,
      h: 56,
      size: type.value,
      bold: true,
      align: 'center',
      on: byType(({ words }) => ({ color: words })),
    }),
  ],
  transitions: {
    show: {
      steps: [
        { from: { alpha: 0 }, to: { alpha: 1 }, for: 0.3 },
        { from: { dx: 240 }, to: { dx: 0 }, for: 0.3, ease: 'quartOut' },
        { at: 2.3, to: { alpha: 0, dx: -120 }, for: 0.3, ease: 'quadIn' },
      ],
    },
  },
})

/**
 * The package "shop" publishes a different component under the name ScenePreviewComp, so the two
 * maps can't be merged into one package without one replacing the other.
 */
export const vipScreens = {
  AristocratComp: page,
  HeadFramePreviewComp: framePreview,
  ScenePreviewComp: scenePreview,
  AristocratScoreComp: banner,
  AristocratTrumpetComp: marquee,
}
