import type { UpdateData } from '../../src/sdk/update/screens'
import type { Account, AccountBook } from '../accounts'
import type { Surroundings } from '../line'
import type { Recordings } from './recordings'
import { CODE, Refusal } from './refusal'

/** What the handlers of all routes work with. */
export interface ApiWorld {
  /** What an app is told when it asks for a newer build; undefined when there is none. */
  newerApp?: UpdateData
  readonly around: Surroundings
  readonly accounts: AccountBook
  readonly recordings: Recordings
  /** Host and port under which the app finds the web side, as in "127.0.0.1:8080". */
  readonly host: string
  /** Codes of gift cards that nobody has used yet. */
  readonly giftCards: Set<string>
  /**
   * The coins that a player must still have after a purchase, because he may lose them in his present or next hand.
   * `isAtTable`: the player buys an item to throw at another player at his table.
   */
  heldCoins(userId: number, isAtTable: boolean): number
}

export interface Call {
  readonly world: ApiWorld
  readonly now: number
  /** The parts of the path that match the `{names}` in the route, by name. */
  readonly path: Readonly<Record<string, string>>
  readonly query: Readonly<Record<string, string>>
  readonly body: Readonly<Record<string, unknown>>
  readonly headers: Readonly<Record<string, string>>
}

/** A call of somebody who has logged in. */
export interface PlayerCall extends Call {
  readonly account: Account
}

/**
 * Returns the reply's `data`, or throws a `Refusal`. A handler that waits for something must make all its changes after
 * the wait, because the changes of one request are saved together.
 */
export type Handler<C extends Call> = (call: C) => unknown
/** Handlers by method and path, as in "PUT /user/mail/{id}". */
export type Routes<C extends Call> = { readonly [route: string]: Handler<C> }

/** The value as a text; "" when the value is missing. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/**
 * The value as a whole number, or `least` if there is no value. Throws when the number is less than `least` or more
 * than `most`.
 */
export function wholeOf(value: unknown, least = 0, most = 0xffffffff): number {
  const number = Number(textOf(value) || least)
  if (!Number.isInteger(number) || number < least || number > most) throw new Refusal(CODE.badRequest, '参数错误')
  return number
}

const MOST_IDS = 1000

/** Reads a list of ids, or a text in which they are joined by commas. Each id counts once. */
export function idsOf(value: unknown): number[] {
  const ids = new Set((Array.isArray(value) ? value : textOf(value).split(',')).map(Number).filter(Number.isInteger))
  if (ids.size > MOST_IDS) throw new Refusal(CODE.badRequest, '参数错误')
  return [...ids]
}
