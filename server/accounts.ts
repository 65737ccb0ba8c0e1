import { dateText } from '../src/sdk/http/calendar'
import { type Goods, newGoods } from './http/goods'
import { Guesses } from './http/guesses'
import { Passes, secretText } from './http/passes'
import { type Derive, keepPassword, type Password, PasswordChecks } from './http/password'
import { Recent } from './http/recent'
import type { Surroundings } from './line'
import { revive, type Shelves } from './shelves'
import { type Accounts, type Profile, User } from './users'

const MINUTE = 60 * 1000
const DAY = 24 * 60 * MINUTE
const FIRST_ID = 1000001
const LONGEST_NAME = 64

/**
 * What a player logs in with and is known by, and what is his at the web side of the platform. All of it is kept
 * between starts, with every field of his user and his goods.
 */
export interface Account {
  readonly user: User
  phone: string
  password?: Password
  /** At the channels through which he logs in, as in "xiaomi:4711". */
  readonly openIds: Set<string>
  /** His real name is known, and whether it belongs to an adult. */
  isVerified: boolean
  isAdult: boolean
  /** He has asked for its deletion; a login can take that back. */
  inDeletion: boolean
  readonly goods: Goods
}

export interface Session {
  oauth_token: string
  oauth_token_expire: string
  refresh_token: string
}

export interface AccountOptions {
  /** Brings a code to the owner of the phone. */
  deliver(phone: string, code: string): void
  /** Comes for every account once in a run, before anything else is done with it. */
  prepare(account: Account): void
  /** Gives a new player what he begins with. */
  welcome(account: Account): void
  /** Comes whenever a player shows up. */
  seen(account: Account): void
  /** How a password is checked; on this thread, unless told. */
  derive?: Derive
}

const newAccount = (user: User, phone = ''): Account => ({
  ...{ user, phone, openIds: new Set(), goods: newGoods() },
  ...{ isVerified: true, isAdult: true, inDeletion: false },
})

/** Everybody who can log in, and everything that proves who he is. */
export class AccountBook implements Accounts {
  /**
   * Tokens of those who have just proved something: "phone:138…" that they have passed the code of that phone,
   * "xiaomi:4711" who they are at another channel. Each serves one login.
   */
  readonly proofs: Passes<string>
  private readonly accounts: Map<number, Account>
  private readonly codes: Recent<string>
  private readonly codeGuesses: Guesses
  private readonly passwordGuesses: Guesses
  private readonly passwords: PasswordChecks
  private readonly tokens: Passes<number>
  private readonly refreshTokens: Passes<number>
  private lastId = FIRST_ID - 1

  constructor(
    private readonly around: Surroundings,
    shelves: Shelves,
    private readonly options: AccountOptions,
  ) {
    this.accounts = shelves('accounts')
    for (const [id, kept] of this.accounts) this.add(revive(newAccount(new User(id)), kept))
    this.codes = new Recent(around.clock, 5 * MINUTE)
    this.codeGuesses = new Guesses(around.clock)
    // Each takes a check, so there can't be too many. With a limit, made-up names would lock everybody out.
    this.passwordGuesses = new Guesses(around.clock, Number.POSITIVE_INFINITY)
    this.passwords = new PasswordChecks(options.derive)
    this.tokens = new Passes(around, 7 * DAY, shelves('tokens'))
    this.refreshTokens = new Passes(around, 30 * DAY, shelves('refresh tokens'))
    this.proofs = new Passes(around, 10 * MINUTE)
  }

  create(profile: Partial<Profile> = {}, phone = ''): Account {
    const id = this.lastId + 1
    // The hall shows six characters of a name, and some messages say 玩家 before it.
    const nickname = `牌友${String(id).slice(-4)}`
    const user = new User(id, { account: `player${id}`, nickname, bindMobile: phone !== '', ...profile })
    user.isFirstLogin = true
    const account = this.add(newAccount(user, phone))
    this.options.welcome(account)
    return account
  }

  newDeviceId(): string {
    return secretText(this.around.random)
  }

  get(userId: number): Account | undefined {
    return this.accounts.get(userId)
  }

  find(userId: number): User | null {
    return this.get(userId)?.user ?? null
  }

  check(userId: number, token: string): User | null {
    const account = this.tokens.read(token) === userId ? this.get(userId) : undefined
    if (account) this.options.seen(account)
    return account?.user ?? null
  }

  /** The accounts that a phone may choose from; a new one for a new phone. */
  ofPhone(phone: string): Account[] {
    const known = [...this.accounts.values()].filter((account) => account.phone === phone)
    return known.length > 0 ? known : [this.create({}, phone)]
  }

  /** The account of a player of another channel; a new one for a new player. */
  ofChannel(openId: string): Account {
    const known = [...this.accounts.values()].find((account) => account.openIds.has(openId))
    const account = known ?? this.create()
    account.openIds.add(openId)
    return account
  }

  named(username: string): Account | undefined {
    return [...this.accounts.values()].find(({ user }) => user.profile.account === username)
  }

  setPassword(account: Account, digest: string): void {
    account.password = keepPassword(digest, this.around.random)
  }

  /** Null for a wrong name or password; 'blocked' after too many of them, and while too many wait for their check. */
  async byPassword(username: string, digest: string): Promise<Account | null | 'blocked'> {
    if (username.length > LONGEST_NAME) return null
    if (this.passwords.isFull || this.passwordGuesses.isBlocked(username)) return 'blocked'
    const account = this.named(username)
    // It counts as wrong until it has proved right, or all that are sent at once would pass.
    this.passwordGuesses.failed(username)
    if (!(await this.passwords.isPassword(digest, account?.password)) || !account?.password) return null
    this.passwordGuesses.forget(username)
    return account
  }

  /** `purpose` keeps a code for one thing from serving another. False while too many are on their way. */
  sendCode(purpose: string, phone: string): boolean {
    const key = `${purpose} ${phone}`
    if (!this.codes.hasRoomFor(key)) return false
    const code = String(Math.floor(this.around.random() * 1e6)).padStart(6, '0')
    this.codes.set(key, code)
    this.options.deliver(phone, code)
    return true
  }

  /** A right code is used up. A new one doesn't bring new tries. */
  useCode(purpose: string, phone: string, code: string): boolean | 'blocked' {
    const key = `${purpose} ${phone}`
    if (this.codeGuesses.isBlocked(key)) return 'blocked'
    if (this.codes.get(key) !== code) {
      this.codeGuesses.failed(key)
      return false
    }
    this.codes.delete(key)
    this.codeGuesses.forget(key)
    return true
  }

  login(account: Account): Session {
    const { id } = account.user
    account.inDeletion = false
    return { ...this.newToken(id), refresh_token: this.refreshTokens.issue(id).text }
  }

  /** The account that may have a new token for this one. */
  byRefreshToken(refreshToken: string): Account | undefined {
    return this.get(this.refreshTokens.read(refreshToken) ?? 0)
  }

  newToken(userId: number): Omit<Session, 'refresh_token'> {
    const { text, until } = this.tokens.issue(userId)
    return { oauth_token: text, oauth_token_expire: dateText(until) }
  }

  /** The app has to renew its login. */
  expireTokens(userId: number): void {
    this.tokens.revoke((id) => id === userId)
  }

  /** Answers the account as the shelf has it, which is the one whose changes are kept. */
  private add(fresh: Account): Account {
    const { id } = fresh.user
    const account = this.accounts.set(id, fresh).get(id)!
    this.lastId = Math.max(this.lastId, id)
    this.options.prepare(account)
    return account
  }
}
