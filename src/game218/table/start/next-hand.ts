/**
 * What the player is doing: taking part in a hand, asking for his next hand, or waiting for it. The table's
 * `StartPanel` chooses its buttons by this value.
 */
export type Standing =
  /** The player has a seat. A hand is running, its result is open, or he is about to get ready for the next hand. */
  | 'playing'
  /** The panel offers the player a button with which he can ask for his next hand. */
  | 'offered'
  /**
   * The player has reconnected, and is offered the button for his next hand. In rooms that find a table for him, he
   * gets no table and isn't reported ready before he has pressed the button.
   */
  | 'held'
  /**
   * The player has given up the search for a table, and is offered the button for his next hand. If the room seats him
   * all the same, he gives the chair back.
   */
  | 'withdrawn'
  /** The player has asked for a hand, and the room hasn't answered yet. */
  | 'asked'
  /** The room is looking for a table for the player. */
  | 'searching'
  /** The player waits until his whole team is in the room and ready. */
  | 'waiting'
  /** The player is on his way out of the room. */
  | 'leaving'

type Step = Standing | Partial<Record<Standing, Standing>>

/**
 * How each event, such as 'asks', changes the player's `Standing`. A single value is the new standing, whatever the old
 * one was. An object gives a new standing for each old one that changes.
 */
const steps = {
  asks: 'asked',
  getsNoAnswer: { asked: 'offered' },
  pressesStart: { held: 'offered', withdrawn: 'offered' },
  searches: { playing: 'searching', offered: 'searching', asked: 'searching', held: 'withdrawn' },
  isRefused: { offered: 'leaving', asked: 'leaving', searching: 'leaving', waiting: 'leaving' },
  givesUp: { searching: 'withdrawn', waiting: 'offered' },

  waitsForTeam: 'waiting',
  agreesWithTeam: { waiting: 'searching' },
  isTooEarly: { searching: 'waiting' },
  isRefusedByMate: { searching: 'playing', waiting: 'playing' },
  losesTeam: { searching: 'leaving', waiting: 'leaving' },

  /**
   * A player who has asked for a hand stays 'asked' when he sits down, until the room reports him ready. If he were
   * 'playing' at once, the panel would show the ready button in the meantime.
   */
  sitsDown: { offered: 'playing', searching: 'playing', waiting: 'playing' },
  isReady: { offered: 'playing', asked: 'playing', held: 'playing' },
  isDealt: 'playing',
  closesResult: { playing: 'offered', held: 'offered' },
  standsUp: { playing: 'offered' },
  losesRoom: 'offered',
  comesBack: 'held',
} as const satisfies Record<string, Step>

export type News = keyof typeof steps

export function next(standing: Standing, news: News): Standing {
  const step: Step = steps[news]
  return typeof step === 'string' ? step : (step[standing] ?? standing)
}
