import type { FieldValues } from '../src/net/core/update-mask'
import type { Password } from './http/password'

/** What others see of a user, and what he can spend. `beans` are the coins that rooms are played for. */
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
  /** Seconds; 0 for what doesn't expire. */
  expiry: number
}

/** A hand is played or won, a second or a minute is played, something is shared or paid for with money. */
export type QuestEvent = 'hand' | 'win' | 'second' | 'minute' | 'share' | 'pay'

/** How far a user is with a quest. */
export interface QuestState {
  /** 1 accepted, 2 done. */
  status: number
  rewarded: boolean
  /** How often each of its objectives has happened, up to six. */
  counts: number[]
  /** What moves the first objective on, and how often it must happen. Without it others move the quest on. */
  event?: QuestEvent
  goal?: number
}

export const QUEST_ACCEPTED = 1
export const QUEST_DONE = 2

/** Rounds by how they ended, and the score, in the one game. */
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
  /** Seconds. After it he keeps the level, but not what it brings. */
  expiry: number
  /** His own points count for nothing until he pays again; a card may still lend him a level. */
  frozen: boolean
}

/** What his level is worth now. `now` in milliseconds. */
export const activeLevel = ({ vip }: User, now: number): number => (vip.expiry * 1000 > now ? vip.level : 0)

/** Hears at once what has changed about a user. The lobby and the room that he is in pass it on. */
export interface UserWatcher {
  profile?(changed: (keyof Profile)[]): void
  item?(itemId: number): void
  quest?(questId: number): void
  slot?(slotId: number): void
  vip?(): void
  mail?(): void
  letter?(id: number, title: string): void
  /** Before the quests move on. */
  happening?(): void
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

/** A field that a symbol names is the only kind that isn't kept between starts. */
const WATCHERS = Symbol('watchers')

/**
 * A user with all that is his. Whoever changes something does it by a method, so that the app at the other
 * end hears of it; what is set up before the first login may be written directly.
 */
export class User {
  readonly profile: Profile
  readonly items = new Map<number, Holding>()
  /** Every slot that he may fill, with the item in it; 0 for none. */
  readonly slots = new Map<number, number>()
  readonly quests = new Map<number, QuestState>()
  readonly record: GameRecord = { score: 0, win: 0, lost: 0, draw: 0, flee: 0, broken: 0 }
  readonly vip: VipRecord = { point: 0, level: 0, expiry: 0, frozen: false }
  /** What the operator's statistics say of him, by label. */
  readonly labels: Record<string, number> = {}
  readonly bank: Record<'wealth' | 'beans', number> = { wealth: 0, beans: 0 }
  /** Null before he has chosen one. */
  bankPassword: Password | null = null
  /** Items that were bought to be used at once, by what the purchase gave out for them. */
  readonly vouchers = new Map<string, { itemId: number; count: number }>()
  readonly unreadMail = { system: 0, user: 0 }
  isFirstLogin = false
  /** Seconds; 0 before the first login. */
  lastLogin = 0

  private readonly [WATCHERS] = new Set<UserWatcher>()

  constructor(
    readonly id: number,
    profile: Partial<Profile> = {},
  ) {
    this.profile = { ...newProfile, ...profile }
  }

  /** Gives what ends the watching. */
  watch(watcher: UserWatcher): () => void {
    this[WATCHERS].add(watcher)
    return () => this[WATCHERS].delete(watcher)
  }

  change(values: Partial<Profile>): void {
    Object.assign(this.profile, values)
    this.tell((watcher) => watcher.profile?.(Object.keys(values) as (keyof Profile)[]))
  }

  /** Adds to a balance, or takes from it what is there. */
  add(balance: Balance, amount: number): void {
    if (amount !== 0) this.change({ [balance]: Math.max(0, this.profile[balance] + amount) })
  }

  /** Takes an amount, or nothing when he has less. */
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

  /** Takes items away, or none when he has fewer. */
  take(itemId: number, count = 1): boolean {
    const held = this.items.get(itemId)
    if (!held || count < 1 || held.count < count) return false
    held.count -= count
    this.tell((watcher) => watcher.item?.(itemId))
    return true
  }

  /** Uses up items of a purchase; a voucher may come in several parts. */
  useVoucher(voucher: string, itemId: number, count: number): boolean {
    const bought = this.vouchers.get(voucher)
    if (!bought || bought.itemId !== itemId || count < 1 || bought.count < count) return false
    bought.count -= count
    if (bought.count === 0) this.vouchers.delete(voucher)
    return true
  }

  /** What was bought for a throw that never came goes into his bag. */
  cashVouchers(): void {
    for (const { itemId, count } of this.vouchers.values()) this.give(itemId, count)
    this.vouchers.clear()
  }

  /** Puts an item into a slot, 0 for none. False when there is no such slot, or no such item in his hands. */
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

  /** Moves on the quests that wait for it: all, or one. */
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

  /** A hand, in a room of that grade from 1 to 5. */
  played(grade: number): void {
    this.happened('hand')
    this.tell((watcher) => watcher.played?.(grade))
  }

  /** The tasks show a count as it is, so theirs is one of minutes, begun ones as fractions. */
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

/** Which field of an update carries what. */
export type FieldIds = { readonly [K in keyof Profile]?: number }

/** The values of an update: all that the ids name, or only some. */
export function valuesOf(profile: Profile, ids: FieldIds, only = Object.keys(ids) as (keyof Profile)[]): FieldValues {
  return Object.fromEntries(only.flatMap((key) => (ids[key] === undefined ? [] : [[ids[key], profile[key]]])))
}

/** What lobby and rooms need of the accounts. */
export interface Accounts {
  /** The user whom the token was issued for; null when it is another's, has expired or never was one. */
  check(userId: number, token: string): User | null
  find(userId: number): User | null
}

/** Accounts that are simply there. */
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
