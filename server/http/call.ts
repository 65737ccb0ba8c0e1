import type { UpdateData } from '../../src/sdk/update/screens'
import type { Account, AccountBook } from '../accounts'
import type { Surroundings } from '../line'
import type { Recordings } from './recordings'
import { CODE, Refusal } from './refusal'

/** What the handlers work with. */
export interface ApiWorld {
  /** What apps are told that ask for a newer build. */
  newerApp?: UpdateData
  readonly around: Surroundings
  readonly accounts: AccountBook
  readonly recordings: Recordings
  /** Where the app finds the web side, as in "127.0.0.1:8080". */
  readonly host: string
  /** Codes of gift cards that nobody has used yet. */
  readonly giftCards: Set<string>
  /** What a purchase for coins must leave a player for the hand that he plays or is ready for. */
  heldCoins(userId: number, isAtTable: boolean): number
}

export interface Call {
  readonly world: ApiWorld
  readonly now: number
  /** The names in braces in the route. */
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
 * Answers the reply's `data`, or throws a refusal. One that has to wait changes nothing before: what a request does to
 * the players is done in one go.
 */
export type Handler<C extends Call> = (call: C) => unknown
/** By method and path, as in "PUT /user/mail/{id}". */
export type Routes<C extends Call> = { readonly [route: string]: Handler<C> }

/** Missing fields read as "". */
export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/** A whole number within bounds; a missing one is the first that is allowed. */
export function wholeOf(value: unknown, least = 0, most = 0xffffffff): number {
  const number = Number(textOf(value) || least)
  if (!Number.isInteger(number) || number < least || number > most) throw new Refusal(CODE.badRequest, '参数错误')
  return number
}

const MOST_IDS = 1000

/** Ids come as a list or joined by commas. Each counts once. */
export function idsOf(value: unknown): number[] {
  const ids = new Set((Array.isArray(value) ? value : textOf(value).split(',')).map(Number).filter(Number.isInteger))
  if (ids.size > MOST_IDS) throw new Refusal(CODE.badRequest, '参数错误')
  return [...ids]
}
