/** The colours, sizes and durations that all screens share. */

export const color = {
  night: '#071B20',
  deepFelt: '#0F3A3B',
  felt: '#185350',
  mist: '#2E7A74',
  blackLacquer: '#130C0B',
  lacquer: '#1F1412',
  lightLacquer: '#30201B',
  ivory: '#FBF4E2',
  rice: '#E9DDC0',
  ink: '#1B2226',
  red: '#C4291F',
  dot: '#E5432F',
  lightGold: '#FFE9AE',
  gold: '#F3C05C',
  darkGold: '#E7A843',
  goldLip: '#85490F',
  goldInk: '#3A1D05',
  /** Text on a dark background. */
  text: '#F8EED6',
  /** Less important text on a dark background. */
  second: '#BFCFC4',
  /** Tabs that are not chosen. */
  unchosen: '#D5E2D8',
  /** Numbers that were won, and words that matter in a text. */
  won: '#FFD476',
  off: '#93A5A1',
  /** A price that the player can't pay. */
  dear: '#F0705A',
  /** Less important text on ivory. */
  inkSecond: '#5E5A50',
  /** Gold text on ivory. */
  inkGold: '#9A5B16',
  /** Darkens what lies behind a window. */
  veil: 'rgba(4,15,17,.86)',
  hairline: 'rgba(255,232,196,.16)',
} as const

/**
 * Type sizes. Text that must be read to decide, such as a price, a time or a condition, is at least `body`: nobody
 * could read smaller text on a phone. In windows that the activity centre shrinks it is at least `embedded`. Only the
 * names of icons and the headings of numbers may be a `label`. Words in a tag or a notice are at least `tag`, which is 9
 * pixels on the smallest phones.
 */
export const type = {
  main: 40,
  title: 32,
  window: 30,
  button: 28,
  value: 24,
  embedded: 28,
  body: 22,
  tag: 20,
  label: 17,
} as const

/** The font of the numerals, which the game draws itself. Numerals are three quarters of the font size high. */
export const numerals = 'Numerals'

export const space = { small: 8, half: 12, whole: 16, wide: 24, edge: 20 } as const

export const radius = { tick: 8, card: 10, tab: 12, button: 16, window: 24, pill: 999 } as const

/** Seconds. */
export const motion = {
  press: 0.08,
  windowIn: 0.22,
  windowOut: 0.14,
  card: 0.25,
  select: 0.15,
  reward: 0.24,
  moon: 0.4,
  ring: 1.2,
  /**
   * The hall's animations rest for `rest` seconds, then all of them move for `stir` seconds. A hall that moves all the
   * time would drain a phone's battery.
   */
  rest: 11,
  stir: 1,
} as const

/** The size that screens are drawn for. Wider windows show more landscape. */
export const screen = { w: 1364, h: 768 } as const

/**
 * The size of the landscapes, and the places of things in them. `moon` is the moon's left and right edge: a narrow
 * window cuts the landscape off at the sides, but must still show the moon.
 */
export const scenery = {
  w: 2048,
  h: 768,
  moon: { login: [462, 966], hall: [1430, 1706] },
  rabbit: { x: 800, y: 528, w: 118, h: 118 },
} as const
