import { dateText } from './http/dates'
import { type Goods, newGoods } from './http/goods'
import { Guesses } from './http/guesses'
import { Passes, secretText } from './http/passes'
import { isPassword, keepPassword, type Password } from './http/password'
import type { Surroundings } from './line'
import { type Accounts, type Profile, User } from './users'

const MINUTE = 60 * 1000
const DAY = 24 * 60 * MINUTE
const FIRST_ID = 1000001

/** What a player logs in with and is known by, and what is his at the web side of the platform. */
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
  /** Gives a new player what he begins with. */
  welcome(account: Account): void
  /** Comes whenever a player shows up. */
  seen(account: Account): void
}

/** Everybody who can log in, and everything that proves who he is. */
export class AccountBook implements Accounts {
  /**
   * Tokens of those who have just proved something: "phone:138…" that they have passed the code of that phone,
   * "xiaomi:4711" who they are at another channel. Each serves one login.
   */
  readonly proofs: Passes<string>
  private readonly accounts = new Map<number, Account>()
  private readonly codes = new Map<string, { code: string; until: number }>()
  private readonly guesses: Guesses
  private readonly tokens: Passes<number>
  private readonly refreshTokens: Passes<number>
  private lastId = FIRST_ID - 1

  constructor(
    private readonly around: Surroundings,
    private readonly options: AccountOptions,
  ) {
    this.guesses = new Guesses(around.clock)
    this.tokens = new Passes(around, 7 * DAY)
    this.refreshTokens = new Passes(around, 30 * DAY)
    this.proofs = new Passes(around, 10 * MINUTE)
  }

  create(profile: Partial<Profile> = {}, phone = ''): Account {
    const id = ++this.lastId
    const user = new User(id, { account: `player${id}`, nickname: `玩家${id}`, bindMobile: phone !== '', ...profile })
    user.isFirstLogin = true
    const account: Account = {
      ...{ user, phone, openIds: new Set(), goods: newGoods() },
      ...{ isVerified: true, isAdult: true, inDeletion: false },
    }
    this.accounts.set(id, account)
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

  setPassword(account: Account, digest: string): void {
    account.password = keepPassword(digest, this.around.random)
  }

  /** Null for a wrong name or password; 'blocked' after too many of them. */
  byPassword(username: string, digest: string): Account | null | 'blocked' {
    const key = `password ${username}`
    if (this.guesses.isBlocked(key)) return 'blocked'
    const account = [...this.accounts.values()].find(({ user }) => user.profile.account === username)
    if (!isPassword(digest, account?.password) || !account?.password) {
      this.guesses.failed(key)
      return null
    }
    this.guesses.forget(key)
    return account
  }

  /** `purpose` keeps a code for one thing from serving another. */
  sendCode(purpose: string, phone: string): void {
    const code = String(Math.floor(this.around.random() * 1e6)).padStart(6, '0')
    this.codes.set(`${purpose} ${phone}`, { code, until: this.around.clock.now() + 5 * MINUTE })
    this.options.deliver(phone, code)
  }

  /** A right code is used up. A new one doesn't bring new tries. */
  useCode(purpose: string, phone: string, code: string): boolean | 'blocked' {
    const key = `${purpose} ${phone}`
    if (this.guesses.isBlocked(key)) return 'blocked'
    const sent = this.codes.get(key)
    if (!sent || sent.until <= this.around.clock.now() || sent.code !== code) {
      this.guesses.failed(key)
      return false
    }
    this.codes.delete(key)
    this.guesses.forget(key)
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
}
