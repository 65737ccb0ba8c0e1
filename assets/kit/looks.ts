import type { BoxStyle } from '../../src/platform/engine/visual'
import { color, radius } from './tokens'

const down = (...stops: string[]) => `linear-gradient(180deg,${stops.join(',')})`
/** The fill of the moon, and of a switch's knob. */
const moonlight = 'radial-gradient(circle at 38% 25%,#FEFAE7,#EED5A1)'
const sunken = 'inset 0 2px 3px rgba(0,0,0,.5)'
const floor = '0 1px rgba(255,255,255,.1)'
const ivory = down('#FFFDF4', '#FAF1DA 50%', '#EADBB6')

/** Surfaces for boxes: `box({ ...look.panel, x, y, w, h })`. */
export const look = {
  /** The background of a window. The line along its edge is a box of its own, with the look `notched`. */
  window: {
    fill: down('#32221C', '#1F1412 40%', '#150E0C'),
    radius: radius.window,
    shadow: 'inset 0 1px rgba(255,232,196,.42),0 0 0 2px #0C0807,0 20px 50px rgba(0,0,0,.52)',
  },
  notched: { edge: { src: 'kit/art/notched.svg', slice: 20, width: 20 } },
  /** A dark brown surface for side columns and large buttons that lie on the landscape. */
  panel: {
    fill: down('#32221C', '#1F1412 60%', '#140D0B'),
    radius: radius.window,
    shadow: 'inset 0 1px rgba(255,232,196,.4),inset 0 0 0 1px rgba(255,232,196,.15),0 6px 16px rgba(0,0,0,.4)',
  },
  /** An ivory card, for things that are chosen, recommended or won. */
  ivory: {
    fill: ivory,
    radius: radius.window,
    shadow: 'inset 0 0 0 2px #FFF9E6,inset 0 0 0 3px rgba(185,165,124,.5),0 10px 22px rgba(0,0,0,.4)',
  },
  /** The recommended one among several cards. */
  recommended: {
    fill: ivory,
    radius: radius.window,
    shadow: 'inset 0 0 0 2px #FFF9E6,0 0 0 5px #F3BE58,0 0 0 7px #6B3C0D,0 14px 26px rgba(0,0,0,.45)',
  },
  /** A dark green card, for everything else. */
  felt: {
    fill: down('#1E5452', '#0C2B2F'),
    radius: radius.window,
    shadow: 'inset 0 0 0 2px rgba(168,212,204,.32),0 10px 22px rgba(0,0,0,.35)',
  },
  /** Hollows in which other things lie: tabs, values, bars, and fields to write in. */
  trough: { fill: 'rgba(3,10,9,.5)', radius: radius.button, shadow: `${sunken},0 1px rgba(255,255,255,.08)` },
  pill: { fill: 'rgba(6,6,4,.46)', radius: radius.pill, shadow: `${sunken},${floor}` },
  groove: { fill: 'rgba(0,2,0,.5)', radius: radius.pill, shadow: `${sunken},${floor}` },
  field: {
    fill: 'rgba(5,10,11,.6)',
    radius: radius.button,
    shadow: `${sunken},inset 0 0 0 2px rgba(248,238,214,.19)`,
  },
  fieldFocused: { radius: radius.button, shadow: 'inset 0 0 0 2.5px #F6E3B4' },
  row: { fill: color.hairline },
  /** The background of a setting in a window, or of a button that opens another page. */
  tile: { fill: 'rgba(255,240,210,.06)', radius: radius.button, shadow: 'inset 0 0 0 1.5px rgba(255,232,196,.14)' },
  paper: { fill: down('#FFFDF4', '#F0E2C2'), radius: radius.tab },
  /** The full moon that rises behind a win. */
  fullMoon: {
    fill: 'radial-gradient(circle at 38% 30%,#FFF9E4,#F6E7C2 45%,#EBD29C)',
    radius: radius.pill,
    shadow: '0 0 70px 10px rgba(250,232,190,.26)',
  },
  /** A row that is the player's own, or chosen. */
  rowLit: {
    fill: down('rgba(255,240,210,.2)', 'rgba(255,240,210,.1)'),
    radius: radius.button,
    shadow: 'inset 0 0 0 1.5px rgba(243,221,176,.5)',
  },
  ribbon: { fill: down('#D7422E', '#AA281C'), radius: '0 8px 8px 0', shadow: '0 3px 6px rgba(0,0,0,.25)' },
  banner: {
    fill: `radial-gradient(circle at 78% 30%,#E0654B,transparent 60%),${down('#CE4B36', '#7C1A14')}`,
    radius: radius.button,
    shadow: 'inset 0 1px rgba(255,255,255,.3)',
  },
  /** The dark brown floor in front of the landscape. */
  floor: { fill: down('#2B1914', '#130C0A'), shadow: 'inset 0 2px rgba(255,232,196,.3)' },
  table: {
    fill: 'radial-gradient(ellipse at 50% 30%,#227069,#0A292D 75%,#071D21)',
    radius: '50% 50% 0 0 / 333px 333px 0 0',
    shadow:
      'inset 0 1.5px rgba(180,205,180,.28),inset 0 14px 36px rgba(0,0,0,.45),0 0 0 16px #23150F,0 0 0 17px rgba(255,232,196,.14)',
  },
  tableBar: {
    fill: down('#291914', '#170F0C'),
    shadow: 'inset 0 1px #90755E,inset 0 7px 6px -4px rgba(120,80,60,.35)',
  },
  toast: { fill: '#FBF1DA', radius: radius.pill, shadow: '0 6px 18px rgba(0,0,0,.4)' },
  /** Like `toast`, with a dark line around it for messages that may lie on an ivory window. */
  notice: { fill: '#FBF1DA', shadow: `0 0 0 2.5px ${color.lacquer},0 6px 18px rgba(0,0,0,.5)` },
  veil: { fill: color.veil },
  dot: {
    fill: down('#FF6F54', '#D92F20'),
    radius: radius.pill,
    shadow: '0 0 0 2.5px #150F0D',
  },
  moon: { fill: moonlight, radius: radius.pill, shadow: '0 0 0 3px #14100E,0 4px 8px rgba(0,0,0,.35)' },
  vip: { fill: down('#462C1E', '#2E1C14'), radius: 6, line: '1.5px solid #C99440' },
  bar: {
    fill: down(color.lightGold, color.gold, '#E09A34'),
    radius: radius.pill,
    shadow: 'inset 0 1px rgba(255,255,255,.6)',
  },
} satisfies Record<string, BoxStyle>

export type ButtonKind = 'main' | 'second' | 'quiet' | 'danger' | 'lacquer' | 'price' | 'bare'

interface Face {
  up: BoxStyle
  down: BoxStyle
  text: string
}

const raised = (fill: string, shine: string, lip: string, shade = ''): BoxStyle => ({
  fill,
  shadow: `inset 0 2px ${shine}${shade},0 5px ${lip},0 9px 14px rgba(0,0,0,.35)`,
})

/** A pressed face lies lower: its upper edge is in the shade and the lip is thin. */
const pressed = (fill: string, lip: string): BoxStyle => ({
  fill,
  shadow: `inset 0 3px rgba(40,20,0,.22),0 1px ${lip}`,
})

export const faces: Record<ButtonKind, Face> = {
  main: {
    up: raised(
      down(color.lightGold, `${color.gold} 52%`, color.darkGold),
      'rgba(255,255,255,.65)',
      color.goldLip,
      ',inset 0 -2px rgba(147,83,15,.35)',
    ),
    down: {
      fill: down('#E9B24E', '#DC9F3B'),
      shadow: `inset 0 3px rgba(90,45,0,.3),0 1px ${color.goldLip}`,
    },
    text: color.goldInk,
  },
  second: {
    up: raised(down('#3B8C82', '#276D63 52%', '#1F5D55'), 'rgba(255,255,255,.215)', '#0C3431'),
    down: pressed(down('#2A7268', '#1D5850'), '#0C3431'),
    text: color.text,
  },
  danger: {
    up: raised(down('#E7674B', '#CA402E 52%', '#B53024'), 'rgba(255,255,255,.3)', '#64140F'),
    down: pressed(down('#CB4A36', '#AC2C20'), '#64140F'),
    text: color.text,
  },
  quiet: {
    up: { fill: 'rgba(10,20,22,.5)', line: '2px solid rgba(248,238,214,.38)' },
    down: { fill: 'rgba(5,12,13,.7)', line: '2px solid rgba(248,238,214,.3)' },
    text: color.text,
  },
  lacquer: {
    up: {
      fill: down('#34241D', color.lacquer),
      shadow:
        'inset 0 1px rgba(255,232,196,.2),inset 0 0 0 1px rgba(255,232,196,.14),0 3px #080505,0 6px 10px rgba(0,0,0,.3)',
    },
    down: { fill: down('#241813', '#190F0D'), shadow: 'inset 0 2px rgba(0,0,0,.4),0 1px #080505' },
    text: color.text,
  },
  price: {
    up: { fill: down('#3A2A1E', '#251912'), line: '2px solid #D9A24A' },
    down: { fill: down('#251912', '#1C120D'), line: '2px solid #A87B35' },
    text: '#FFE2A0',
  },
  bare: { up: {}, down: {}, text: color.text },
}

export const offFace: BoxStyle = { fill: '#2A3F40', shadow: 'inset 0 0 0 2px rgba(255,255,255,.06)' }

/** The face of a chosen tab and of a tick. */
export const chosenFace: BoxStyle = {
  fill: down('#FFFDF2', '#EEDFBC'),
  shadow: 'inset 0 1px #FFFFFF,0 2px 5px rgba(0,0,0,.4)',
}

export const knob: BoxStyle = {
  fill: moonlight,
  radius: radius.pill,
  shadow: '0 0 0 2px #14100E,0 3px 6px rgba(0,0,0,.4)',
}
