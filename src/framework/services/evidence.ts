import type { PaymentStatus } from '../../sdk/pay/payment-status'

/**
 * When something has happened, as far as the app knows: later than `after`, and at `by` at the latest. All times here
 * are milliseconds of `clock`, which never runs backwards.
 */
export interface Between {
  after: number
  by: number
}

/** A change of the player's premium coin. */
export interface Change extends Between {
  /** How much premium coin was added to the balance; below 0 if it was taken away. */
  zb: number
  /** Whether `zb` is the sum of all changes during the time in which the connection to the lobby was lost. */
  isSum: boolean
  /**
   * How many coins were added right after this change (see `AT_ONCE`). If `zb` is the price of an item, these are the
   * coins that the item has brought. 0 for a sum.
   */
  coins: number
}

/** What the app knows about a sale from the sales log: the item, and the time in which it was sold. */
export interface SaleSeen extends Between {
  mallId: number
}

/** What the payment lists have said about one payment. */
export interface Listed {
  /**
   * When the app received the first list that called the payment paid; undefined if a newer list has called it unpaid
   * or refunded.
   */
  paidAt?: number
  /**
   * When the app requested the latest list that called the payment unpaid; `Infinity` if the payment was refunded, so
   * that nothing which has happened since counts for it.
   */
  unpaidAt?: number
}

/** A record of the sales log, as the mall sends it. */
export interface LoggedSale {
  /** Identifies the sale: no other sale has this id, and it stays the same each time that the log is read. */
  id: string
  mallId: number
  /**
   * When the item was sold according to the log, in milliseconds of `clock`. If the mall's clock is wrong, this time is
   * wrong, too.
   */
  soldAt: number
}

export interface Balances {
  zb: number
  coins: number
}

/**
 * A sale may appear in the sales log this many milliseconds late. Until then, a log without the sale doesn't prove that
 * nothing was sold.
 */
export const LOG_LAG = 90000
/** A sale may have happened up to this many milliseconds before or after the time that the sales log gives. */
const LOG_SKEW = 1500
/** The lobby may report a changed balance up to this many milliseconds late. */
const LOBBY_LAG = 500
/**
 * The coins that an item brings come within this many milliseconds after its price has left the balance. If they come
 * in parts, each part comes within this time after the last one.
 */
const AT_ONCE = 100

/** The statuses of a payment that hasn't been made. A closed or doubtful payment may still be made. */
const UNPAID: readonly PaymentStatus[] = ['unpaid', 'closed', 'doubtful']

/**
 * What the app has seen of one player's purchases, and when: changes of his balances, the sales log and the payment
 * list. `judge` decides to which order each of these belongs.
 */
export class Evidence {
  readonly changes: Change[] = []
  readonly sales: SaleSeen[] = []
  /** What the payment lists have said, by the number of the payment. */
  readonly payments = new Map<string, Listed>()
  /** The ids of all sales that a log has shown. */
  private readonly known = new Set<string>()
  /** When the app requested the newest sales log that has arrived; -Infinity before the first one. */
  private logAskedAt = Number.NEGATIVE_INFINITY
  /** When the app requested the newest payment list that has arrived; -Infinity before the first one. */
  private listAskedAt = Number.NEGATIVE_INFINITY
  /** When the latest of `changes` happened, or the last coins were added to its `coins`. */
  private coinsAt = 0

  constructor(
    /** The player's balances, as the lobby last reported them. */
    private held: Balances,
    /** When the lobby last reported the balances, in milliseconds of `clock`. */
    private heldAt: number,
  ) {}

  /**
   * Compares the player's balances with the previous balances, and keeps the change. `isAfterGap`: whether the
   * connection to the lobby was lost in between. Returns whether the premium coin has changed.
   */
  noteBalances(held: Balances, now: number, isAfterGap = false): boolean {
    const [zb, coins] = [held.zb - this.held.zb, held.coins - this.held.coins]
    if (zb !== 0 || isAfterGap) {
      const after = (isAfterGap ? this.heldAt : now) - LOBBY_LAG
      this.changes.push({ zb, after, by: now, isSum: isAfterGap, coins: 0 })
      this.coinsAt = now
    }
    const last = this.changes.at(-1)
    if (coins > 0 && last && !last.isSum && now - this.coinsAt <= AT_ONCE) {
      last.coins += coins
      this.coinsAt = now
    }
    Object.assign(this, { held, heldAt: now })
    return zb !== 0
  }

  /** Keeps the sales that no earlier log has shown. `askedAt`: when this log was requested. */
  noteLog(sales: readonly LoggedSale[], askedAt: number, now: number): void {
    const after = this.logAskedAt
    for (const { id, mallId, soldAt } of sales.toSorted((a, b) => a.soldAt - b.soldAt)) {
      if (this.known.has(id)) continue
      this.known.add(id)
      const isDated = soldAt > after - LOG_LAG && soldAt <= now + LOG_SKEW
      // If the sale is older than the previous log, that log should have contained the sale. Either that log was late,
      // or the mall's clock is slow and the sale happened later than `soldAt`. So the sale may have happened at any
      // time until now.
      const by = soldAt + LOG_SKEW < after ? now : soldAt + LOG_SKEW
      if (isDated) this.sales.push({ mallId, after: soldAt - LOG_SKEW, by })
      // If `soldAt` can't be right, the mall's clock is wrong. The sale then happened after the previous log was
      // requested, or up to `LOG_LAG` earlier if that log was late. Without a previous log, ignore the sale, because
      // the sale is probably older than the orders.
      else if (Number.isFinite(after)) this.sales.push({ mallId, after: after - LOG_LAG, by: now })
    }
    this.logAskedAt = Math.max(after, askedAt)
  }

  /**
   * `list`: the status of each payment by its number. `askedAt`: when the list was requested. A list is ignored if the
   * answer to a later request has already arrived.
   */
  noteList(list: ReadonlyMap<string, PaymentStatus>, askedAt: number, now: number): void {
    if (askedAt < this.listAskedAt) return
    this.listAskedAt = askedAt
    for (const [number, status] of list) {
      const { paidAt, unpaidAt } = this.payments.get(number) ?? {}
      if (status === 'refunded') this.payments.set(number, { unpaidAt: Number.POSITIVE_INFINITY })
      else if (UNPAID.includes(status)) this.payments.set(number, { unpaidAt: askedAt })
      else if (status === 'paid') this.payments.set(number, { paidAt: paidAt ?? now, unpaidAt })
    }
  }
}
