/** How the player stands to his next hand. */
export type Standing =
  /** He has a chair: a hand is on, or its result is open, or he is ready for one. */
  | 'playing'
  /** He may ask for one. */
  | 'offered'
  /** The same after a lost line: nothing starts unless he asks. */
  | 'held'
  /** He has asked, and the room hasn't answered. */
  | 'asked'
  /** The room looks for a table. */
  | 'searching'
  /** His team isn't complete and ready. */
  | 'waiting'
  /** He is on his way out of the room. */
  | 'leaving'

type Step = Standing | Partial<Record<Standing, Standing>>

/** From wherever he stands, or only from there. */
const steps = {
  asks: 'asked',
  getsNoAnswer: { asked: 'offered' },
  pressesStart: { held: 'offered' },
  searches: { playing: 'searching', offered: 'searching', asked: 'searching', held: 'offered' },
  isRefused: { offered: 'leaving', asked: 'leaving', searching: 'leaving', waiting: 'leaving' },
  givesUp: { searching: 'offered', waiting: 'offered' },

  waitsForTeam: 'waiting',
  agreesWithTeam: { waiting: 'searching' },
  isTooEarly: { searching: 'waiting' },
  isRefusedByMate: { searching: 'playing', waiting: 'playing' },
  losesTeam: { searching: 'leaving', waiting: 'leaving' },

  /** Who has asked isn't asked again before the room knows that he is ready. */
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
