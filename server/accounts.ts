import { dateText } from '../src/sdk/http/calendar'
import { type Goods, newGoods } from './http/goods'
import { Guesses } from './http/guesses'
import { Passes, secretText } from './http/passes'
import { type Derive, hashPassword, type Password, PasswordChecks } from './http/password'
import { Recent } from './http/recent'
import type { Surroundings } from './line'
import { revive, type Shelves } from './shelves'
import { type Accounts, type Profile, User } from './users'

const MINUTE = 60 * 1000
const DAY = 24 * 60 * MINUTE
const FIRST_ID = 1000001
const LONGEST_NAME = 64

/**
 * A player's account: how he logs in, his `user` (what lobby and rooms know of him) and his `goods` (his purchases,
 * mail, sign-ins and orders). The database keeps all of it.
 */
export interface Account {
  readonly user: User
  phone: string
  password?: Password
  /** The player's ids at the other channels through which he logs in, such as "xiaomi:4711". */
  readonly openIds: Set<string>
  /** The player has given his real name; `isAdult` follows from his identity number. */
  isVerified: boolean
  isAdult: boolean
  /** The player has asked to have his account deleted. A login can take that back. */
  inDeletion: boolean
  readonly goods: Goods
}

export interface Session {
  oauth_token: string
  oauth_token_expire: string
  refresh_token: string
}

export interface AccountOptions {
  /** Sends a code to a phone, as a text message. */
  deliver(phone: string, code: string): void
  /** Completes an account before it is first used after a start of the back end, for example with new quests. */
  prepare(account: Account): void
  /** Gives a new player what he begins with. */
  welcome(account: Account): void
  /** Called whenever a player has shown a valid token, because on a new day his daily quests begin anew. */
  seen(account: Account): void
  /** Hashes a password, for example on another thread; by default on this one. */
  derive?: Derive
}

const newAccount = (user: User, phone = ''): Account => ({
  user,
  phone,
  openIds: new Set(),
  goods: newGoods(),
  isVerified: true,
  isAdult: true,
  inDeletion: false,
})

/** All accounts, with the passwords, codes and tokens by which their players prove who they are. */
export class AccountBook implements Accounts {
  /**
   * Tokens for a player who has just proved who he is, each good for one login. A token stands for "phone:138…" (he has
   * typed in the code sent to this phone), "carrier:138…" (the carrier says that the phone is his) or "xiaomi:4711"
   * (his id at another channel).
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
    // Counts wrong guesses for any number of names. If the number were limited, guesses at invented names would use it
    // up and lock everybody out. The list can't grow fast, because each guess takes a slow password check.
    this.passwordGuesses = new Guesses(around.clock, Number.POSITIVE_INFINITY)
    this.passwords = new PasswordChecks(options.derive)
    this.tokens = new Passes(around, 7 * DAY, shelves('tokens'))
    this.refreshTokens = new Passes(around, 30 * DAY, shelves('refresh tokens'))
    this.proofs = new Passes(around, 10 * MINUTE)
  }

  create(profile: Partial<Profile> = {}, phone = ''): Account {
    const id = this.lastId + 1
    // Six characters, because the hall shows no more, and not 玩家…, because some messages put 玩家 before the name.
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

  /** The accounts of a phone, from which its owner chooses. For a new phone one is created. */
  ofPhone(phone: string): Account[] {
    const known = [...this.accounts.values()].filter((account) => account.phone === phone)
    return known.length > 0 ? known : [this.create({}, phone)]
  }

  /** The account of a player who logs in through another channel; created at his first login. */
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
    account.password = hashPassword(digest, this.around.random)
  }

  /**
   * Null for a wrong name or password. 'blocked' after too many wrong guesses at this name, or while too many checks
   * wait.
   */
  async byPassword(username: string, digest: string): Promise<Account | null | 'blocked'> {
    if (username.length > LONGEST_NAME) return null
    if (this.passwords.isFull || this.passwordGuesses.isBlocked(username)) return 'blocked'
    const account = this.named(username)
    // Counted as a wrong guess until the check is done. Otherwise any number of guesses could be sent at once.
    this.passwordGuesses.failed(username)
    if (!(await this.passwords.isPassword(digest, account?.password)) || !account?.password) return null
    this.passwordGuesses.forget(username)
    return account
  }

  /**
   * Sends a code that is good for this purpose alone, such as 'login'. Returns false while too many codes are valid.
   */
  sendCode(purpose: string, phone: string): boolean {
    const key = `${purpose} ${phone}`
    if (!this.codes.hasRoomFor(key)) return false
    const code = String(Math.floor(this.around.random() * 1e6)).padStart(6, '0')
    this.codes.set(key, code)
    this.options.deliver(phone, code)
    return true
  }

  /**
   * Whether the code is right; a right one is used up. 'blocked' after too many wrong ones, even if a new code was
   * sent.
   */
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

  /** The account for which this refresh token was issued; undefined if the token isn't valid. */
  byRefreshToken(refreshToken: string): Account | undefined {
    return this.get(this.refreshTokens.read(refreshToken) ?? 0)
  }

  newToken(userId: number): Omit<Session, 'refresh_token'> {
    const { text, until } = this.tokens.issue(userId)
    return { oauth_token: text, oauth_token_expire: dateText(until) }
  }

  /** Makes the user's tokens invalid, so that his app has to renew its login. */
  expireTokens(userId: number): void {
    this.tokens.revoke((id) => id === userId)
  }

  /**
   * Adds an account. Returns it as the saved map `accounts` gives it back, because only changes to that object are
   * saved.
   */
  private add(fresh: Account): Account {
    const { id } = fresh.user
    const account = this.accounts.set(id, fresh).get(id)!
    this.lastId = Math.max(this.lastId, id)
    this.options.prepare(account)
    return account
  }
}
