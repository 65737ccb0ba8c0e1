/**
 * The time in which something has happened: after `after`, and by `by` at the latest. All times here are milliseconds
 * of `clock`, which never runs backwards.
 */
export interface Between {
  after: number
  by: number
}

/** A change of the player's premium coin. */
export interface Money extends Between {
  /** Above 0 it came into the balance, below 0 it left. */
  zb: number
  /** The premium coin came, and some of it left again within `AT_ONCE`: an item was bought with it. */
  isSpent: boolean
  /** The lobby was away, so `zb` is the sum of all that came and left in that time. */
  isSum: boolean
  /** How many coins came within `AT_ONCE`: probably the goods that were bought. 0 for a sum. */
  coins: number
}

/** A sale in the sales log. */
export interface SaleSeen extends Between {
  mallId: number
  /** When the first log came that had the sale. */
  seenAt: number
}

/** A status that the payment list has given a payment, and for how long. */
export interface ListedStatus {
  status: number
  /** When the last list was requested in which the payment didn't have this status yet; -Infinity without one. */
  after: number
  /** When the first list came in which the payment had this status. */
  from: number
  /** When the last list was requested in which the payment had this status. */
  until: number
}

/** A record of the sales log. */
export interface LoggedSale {
  /** The same each time that the log is read, and different for each sale. */
  id: string
  mallId: number
  /** The log's time of the sale, in milliseconds of `clock`. Wrong if the mall's clock is. */
  soldAt: number
}

export interface Balances {
  zb: number
  coins: number
}

/** The sales log may show a sale so many milliseconds late. Until then its silence proves nothing. */
export const LOG_LAG = 90000
/** Milliseconds by which a sale may have happened before or after the time in the sales log. */
const LOG_SKEW = 1500
/** Milliseconds by which the lobby may tell of a changed balance too late. */
const LOBBY_LAG = 500
/**
 * When a payment is made for an item, its premium coin comes, the item's price leaves again and the goods come, all
 * within so many milliseconds.
 */
const AT_ONCE = 100

/**
 * What the app has seen of one player's purchases, and when: changes of his balances, the sales log and the payment
 * list. It doesn't decide which order they belong to: `judge` does.
 */
export class Evidence {
  readonly money: Money[] = []
  readonly sales: SaleSeen[] = []
  /** The statuses of each payment by its number, the latest one last. */
  readonly statuses = new Map<string, ListedStatus[]>()
  /** The ids of all sales that a log has shown. */
  private readonly known = new Set<string>()
  /** When the latest log that came was requested; -Infinity before the first one. */
  private logAskedAt = Number.NEGATIVE_INFINITY
  /** When the latest list that came was requested; -Infinity before the first one. */
  private listAskedAt = Number.NEGATIVE_INFINITY

  constructor(
    /** The balances that the lobby has told last. */
    private held: Balances,
    /** When it has told them. */
    private heldAt: number,
  ) {}

  /**
   * Compares the balances with the last ones. `isAfterGap`: the lobby was away in between. Gives whether the premium
   * coin has changed.
   */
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

  /** `askedAt`: when the log was requested. */
  noteLog(sales: readonly LoggedSale[], askedAt: number, now: number): void {
    const after = this.logAskedAt
    for (const { id, mallId, soldAt } of sales.toSorted((a, b) => a.soldAt - b.soldAt)) {
      if (this.known.has(id)) continue
      this.known.add(id)
      const isDated = soldAt > after - LOG_LAG && soldAt <= now + LOG_SKEW
      if (isDated) this.sales.push({ mallId, after: soldAt - LOG_SKEW, by: soldAt + LOG_SKEW, seenAt: now })
      // The mall's clock is wrong, so the sale was made at some time since the log before, which may have been late. In
      // the first log such sales are ignored: they are taken for older than the orders.
      else if (Number.isFinite(after)) this.sales.push({ mallId, after: after - LOG_LAG, by: now, seenAt: now })
    }
    this.logAskedAt = Math.max(after, askedAt)
  }

  /**
   * `list`: the status of each payment by its number. `askedAt`: when the list was requested. An answer that a later
   * request has overtaken is ignored.
   */
  noteList(list: ReadonlyMap<string, number>, askedAt: number, now: number): void {
    const after = this.listAskedAt
    if (askedAt < after) return
    this.listAskedAt = askedAt
    for (const [number, status] of list) {
      const statuses = this.statuses.get(number) ?? []
      const last = statuses.at(-1)
      if (last?.status === status) last.until = askedAt
      else statuses.push({ status, after, from: now, until: askedAt })
      this.statuses.set(number, statuses)
    }
  }
}
