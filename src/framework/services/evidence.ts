/** Something has happened between these two moments. All moments are milliseconds of the steady clock. */
export interface Between {
  after: number
  by: number
}

/** Premium coin that came into the balance, or left it. */
export interface Money extends Between {
  zb: number
  /** It was spent as soon as it came. */
  isSpent: boolean
  /** It is the sum of all that came and left while the lobby was away. */
  isSum: boolean
  /** The coins that came at the same moment, as the goods that it has bought. */
  coins: number
}

/** A sale that the log didn't show at the look before. */
export interface SaleSeen extends Between {
  mallId: number
  seenAt: number
}

/** A status that the payment list has given a payment. */
export interface Called {
  status: number
  /** When the last list was asked for that didn't give it yet. */
  after: number
  /** When the first list came that gave it, and when the last one was asked for. */
  from: number
  until: number
}

export interface LoggedSale {
  /** Tells it from all others. */
  id: string
  mallId: number
  /** By the log's own clock. */
  soldAt: number
}

export interface Balances {
  zb: number
  coins: number
}

/** The sales log may be so many milliseconds late. */
export const LOG_LAG = 90000
/** Its clock and the lobby's may differ by so much. */
const LOG_SKEW = 1500
/** The lobby may tell of a balance so much later than the mall tells of the sale. */
const LOBBY_LAG = 500
/** Within this time a payment's money comes, its price leaves again and the goods come. */
const AT_ONCE = 100

/**
 * What was seen of one player's purchases, and when. It concludes nothing about an order: that is for `judge`. A lost
 * answer adds nothing, nor does one that a later answer has overtaken.
 */
export class Evidence {
  readonly money: Money[] = []
  readonly sales: SaleSeen[] = []
  readonly calls = new Map<string, Called[]>()
  private readonly known = new Set<string>()
  private logAskedAt = Number.NEGATIVE_INFINITY
  private listAskedAt = Number.NEGATIVE_INFINITY

  constructor(
    private held: Balances,
    private heldAt: number,
  ) {}

  /** `isAfterGap`: the lobby was away until now. Gives whether the premium coin has changed. */
  noteBalances(held: Balances, now: number, isAfterGap = false): boolean {
    const [zb, coins] = [held.zb - this.held.zb, held.coins - this.held.coins]
    const last = this.money.at(-1)
    const isAtOnce = !!last && !last.isSum && now - last.by <= AT_ONCE
    if (zb < 0 && isAtOnce && last.zb > 0 && !last.isSpent) last.isSpent = true
    else if (zb !== 0 || isAfterGap) {
      const after = (isAfterGap ? this.heldAt : now) - LOBBY_LAG
      this.money.push({ zb, after, by: now, isSpent: false, isSum: isAfterGap, coins: 0 })
    }
    const latest = this.money.at(-1)
    if (latest && !latest.isSum && now - latest.by <= AT_ONCE) latest.coins += Math.max(0, coins)
    Object.assign(this, { held, heldAt: now })
    return zb !== 0
  }

  noteLog(sales: readonly LoggedSale[], askedAt: number, now: number): void {
    const after = this.logAskedAt
    for (const { id, mallId, soldAt } of sales.toSorted((a, b) => a.soldAt - b.soldAt)) {
      if (this.known.has(id)) continue
      this.known.add(id)
      const isDated = soldAt > after - LOG_LAG && soldAt <= now + LOG_SKEW
      if (isDated) this.sales.push({ mallId, after: soldAt - LOG_SKEW, by: soldAt + LOG_SKEW, seenAt: now })
      // The log's clock is wrong, so it only counts when the sale was first seen. At the first look all of them are old.
      else if (Number.isFinite(after)) this.sales.push({ mallId, after: after - LOG_LAG, by: now, seenAt: now })
    }
    this.logAskedAt = Math.max(after, askedAt)
  }

  noteList(list: ReadonlyMap<string, number>, askedAt: number, now: number): void {
    const after = this.listAskedAt
    if (askedAt < after) return
    this.listAskedAt = askedAt
    for (const [number, status] of list) {
      const calls = this.calls.get(number) ?? []
      const last = calls.at(-1)
      if (last?.status === status) last.until = askedAt
      else calls.push({ status, after, from: now, until: askedAt })
      this.calls.set(number, calls)
    }
  }
}
