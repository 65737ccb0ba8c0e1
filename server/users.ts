import type { FieldValues } from '../src/net/core/update-mask'
import type { Password } from './http/password'

/**
 * What other players see of a user, and his balances: `beans` are coins, `gold` is premium coin, and `wealth` is a
 * third currency, called eggs.
 */
export interface Profile {
  account: string
  nickname: string
  /** 0 unknown, 1 male, 2 female. */
  gender: number
  faceId: number
  customFace: string
  wealth: number
  beans: number
  gold: number
  diamond: number
  tickets: number
  charm: number
  vipGrade: number
  bindMobile: boolean
}

export type Balance = 'wealth' | 'beans' | 'gold' | 'diamond' | 'tickets'

export interface Holding {
  count: number
  /** Unix time in seconds; 0 when the item doesn't expire. */
  expiry: number
}

/** The events that count for quests: a hand played or won, a second or minute of play, a share, a payment of money. */
export type QuestEvent = 'hand' | 'win' | 'second' | 'minute' | 'share' | 'pay'

/** How far a user has got with a quest. */
export interface QuestState {
  /** `QUEST_ACCEPTED` or `QUEST_DONE`. */
  status: number
  rewarded: boolean
  /** How often the event of each objective has happened. A quest has up to six objectives. */
  counts: number[]
  /** The event that counts for the first objective. `happened` ignores quests without an event. */
  event?: QuestEvent
  /** How often the event must happen. */
  goal?: number
}

export const QUEST_ACCEPTED = 1
export const QUEST_DONE = 2

/** A user's score in the card game, and how many of his hands were won, lost, drawn, fled from or broken off. */
export interface GameRecord {
  score: number
  win: number
  lost: number
  draw: number
  flee: number
  broken: number
}

export interface VipRecord {
  point: number
  level: number
  /** Unix time in seconds at which the benefits of the level end. The user keeps the level itself. */
  expiry: number
  /**
   * True from the expiry of the level until the user pays again. During this time, only a month card can give him the
   * benefits of a level.
   */
  frozen: boolean
}

/** The user's VIP level, or 0 once it has expired. `now` in milliseconds. */
export const activeLevel = ({ vip }: User, now: number): number => (vip.expiry * 1000 > now ? vip.level : 0)

/**
 * Functions that are called at once when something about a user changes. The lobby and the user's room use them to tell
 * the clients.
 */
export interface UserWatcher {
  profile?(changed: (keyof Profile)[]): void
  item?(itemId: number): void
  quest?(questId: number): void
  slot?(slotId: number): void
  vip?(): void
  mail?(): void
  letter?(id: number, title: string): void
  /**
   * Called before an event is counted for the quests. On a new day, the watcher resets the daily quests in this call,
   * so that the event counts for the new day.
   */
  happening?(): void
  /** The user has played a hand in a room of this grade. */
  played?(grade: number): void
}

const newProfile: Profile = {
  account: '',
  nickname: '',
  gender: 0,
  faceId: 0,
  customFace: '',
  wealth: 0,
  beans: 0,
  gold: 0,
  diamond: 0,
  tickets: 0,
  charm: 0,
  vipGrade: 0,
  bindMobile: false,
}

/**
 * The key of the field that holds a user's watchers. It is a symbol, because fields with such keys aren't saved in the
 * database.
 */
const WATCHERS = Symbol('watchers')

/**
 * A user with everything that belongs to him. Change him only by his methods. The methods call his watchers, which tell
 * his app. If you write to a field directly, the app isn't told.
 */
export class User {
  readonly profile: Profile
  readonly items = new Map<number, Holding>()
  /** The item that the user wears in each of his slots, by slot id; 0 for none. */
  readonly slots = new Map<number, number>()
  readonly quests = new Map<number, QuestState>()
  readonly record: GameRecord = { score: 0, win: 0, lost: 0, draw: 0, flee: 0, broken: 0 }
  readonly vip: VipRecord = { point: 0, level: 0, expiry: 0, frozen: false }
  /** The operator's statistics about the user, by label, such as `PT_USER_REGISTER_TIME_I`. */
  readonly labels: Record<string, number> = {}
  readonly bank: Record<'wealth' | 'beans', number> = { wealth: 0, beans: 0 }
  bankPassword: Password | null = null
  /**
   * Items that the user has bought to throw at other players right away. In place of the items he holds a voucher,
   * whose text is the key of this map.
   */
  readonly vouchers = new Map<string, { itemId: number; count: number }>()
  readonly unreadMail = { system: 0, user: 0 }
  isFirstLogin = false
  /** Unix time in seconds; 0 before the first login. */
  lastLogin = 0

  private readonly [WATCHERS] = new Set<UserWatcher>()

  constructor(
    readonly id: number,
    profile: Partial<Profile> = {},
  ) {
    this.profile = { ...newProfile, ...profile }
  }

  /** Returns a function that removes the watcher. */
  watch(watcher: UserWatcher): () => void {
    this[WATCHERS].add(watcher)
    return () => this[WATCHERS].delete(watcher)
  }

  change(values: Partial<Profile>): void {
    Object.assign(this.profile, values)
    this.tell((watcher) => watcher.profile?.(Object.keys(values) as (keyof Profile)[]))
  }

  /** Adds an amount to a balance, or takes it away if the amount is negative. The balance never goes below 0. */
  add(balance: Balance, amount: number): void {
    if (amount !== 0) this.change({ [balance]: Math.max(0, this.profile[balance] + amount) })
  }

  /** Takes an amount from a balance. Returns false, and takes nothing, when the user has less. */
  spend(balance: Balance, amount: number): boolean {
    if (!(amount >= 0) || this.profile[balance] < amount) return false
    this.add(balance, -amount)
    return true
  }

  itemCount(itemId: number): number {
    return this.items.get(itemId)?.count ?? 0
  }

  /** Gives items. A new expiry replaces the old one. */
  give(itemId: number, count = 1, expiry?: number): void {
    const held = this.items.get(itemId)
    this.items.set(itemId, { count: (held?.count ?? 0) + count, expiry: expiry ?? held?.expiry ?? 0 })
    this.tell((watcher) => watcher.item?.(itemId))
  }

  /** Takes items away. Returns false, and takes none, when the user has fewer. */
  take(itemId: number, count = 1): boolean {
    const held = this.items.get(itemId)
    if (!held || count < 1 || held.count < count) return false
    held.count -= count
    this.tell((watcher) => watcher.item?.(itemId))
    return true
  }

  /** Reduces the items on a voucher when the user throws them. Returns false when the voucher holds too few items. */
  useVoucher(voucher: string, itemId: number, count: number): boolean {
    const bought = this.vouchers.get(voucher)
    if (!bought || bought.itemId !== itemId || count < 1 || bought.count < count) return false
    bought.count -= count
    if (bought.count === 0) this.vouchers.delete(voucher)
    return true
  }

  /** Gives the user the items on his vouchers that he hasn't thrown yet, and removes the vouchers. */
  cashVouchers(): void {
    for (const { itemId, count } of this.vouchers.values()) this.give(itemId, count)
    this.vouchers.clear()
  }

  /**
   * Puts an item into a slot. If `itemId` is 0, empties the slot. Returns false when the user doesn't have that slot or
   * that item.
   */
  equip(slotId: number, itemId: number): boolean {
    if (!this.slots.has(slotId) || (itemId !== 0 && this.itemCount(itemId) === 0)) return false
    this.slots.set(slotId, itemId)
    this.tell((watcher) => watcher.slot?.(slotId))
    return true
  }

  changeQuest(questId: number, values: Partial<QuestState>): void {
    const quest = this.quests.get(questId) ?? { status: QUEST_ACCEPTED, rewarded: false, counts: [] }
    this.quests.set(questId, Object.assign(quest, values))
    this.tell((watcher) => watcher.quest?.(questId))
  }

  /**
   * Counts an event for every accepted quest that needs this event. With `only`, counts the event only for the quest
   * with this id.
   */
  happened(event: QuestEvent, only?: number, times = 1): void {
    this.tell((watcher) => watcher.happening?.())
    for (const [id, quest] of this.quests) {
      if (quest.event !== event || quest.status !== QUEST_ACCEPTED || (only !== undefined && only !== id)) continue
      const [count = 0, ...others] = quest.counts
      const { goal = 1 } = quest
      const reached = Math.min(count + times, goal)
      this.changeQuest(id, { counts: [reached, ...others], status: reached === goal ? QUEST_DONE : QUEST_ACCEPTED })
    }
  }

  /** Counts a hand that the user has played in a room of this grade, 1 to 5. */
  played(grade: number): void {
    this.happened('hand')
    this.tell((watcher) => watcher.played?.(grade))
  }

  /** Counts the time played. Some quests count seconds, others minutes. A part of a minute is added as a fraction. */
  playedFor(seconds: number): void {
    this.happened('second', undefined, seconds)
    this.happened('minute', undefined, seconds / 60)
  }

  changeVip(values: Partial<VipRecord>): void {
    Object.assign(this.vip, values)
    this.tell((watcher) => watcher.vip?.())
  }

  receiveLetter(id: number, title: string): void {
    this.tell((watcher) => watcher.letter?.(id, title))
  }

  changeMail(system: number, user: number): void {
    Object.assign(this.unreadMail, { system, user })
    this.tell((watcher) => watcher.mail?.())
  }

  private tell(what: (watcher: UserWatcher) => void): void {
    for (const watcher of [...this[WATCHERS]]) what(watcher)
  }
}

/** The id that each field of the profile has in messages. */
export type FieldIds = { readonly [K in keyof Profile]?: number }

/**
 * The values of a profile as messages carry them: each value under the id of its field. `only` limits the result to
 * some of the fields.
 */
export function valuesOf(profile: Profile, ids: FieldIds, only = Object.keys(ids) as (keyof Profile)[]): FieldValues {
  return Object.fromEntries(only.flatMap((key) => (ids[key] === undefined ? [] : [[ids[key], profile[key]]])))
}

/** The accounts as lobby and rooms need them. */
export interface Accounts {
  /** The user with this id; null if the token isn't valid, or belongs to another user. */
  check(userId: number, token: string): User | null
  find(userId: number): User | null
}

/** Accounts in memory. A test adds each user together with his token. */
export class MemoryAccounts implements Accounts {
  private readonly users = new Map<number, User>()
  private readonly tokens = new Map<string, number>()

  add(user: User, token: string): User {
    this.users.set(user.id, user)
    this.tokens.set(token, user.id)
    return user
  }

  check(userId: number, token: string): User | null {
    return this.tokens.get(token) === userId ? this.find(userId) : null
  }

  find(userId: number): User | null {
    return this.users.get(userId) ?? null
  }
}
