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
 * mail, daily check-ins and orders). The database keeps all of it.
 */
export interface Account {
  readonly user: User
  phone: string
  password?: Password
  /** The player's ids at the other channels through which he logs in, such as "xiaomi:4711". */
  readonly openIds: Set<string>
  /**
   * False while the player must still enter his name and identity number. The number tells whether he is an adult
   * (`isAdult`).
   */
  isVerified: boolean
  isAdult: boolean
  /** The player has asked to have his account deleted. He can take the request back when he logs in. */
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
  /**
   * Called for every new account, and for every saved account when the back end starts. Adds what the account lacks,
   * such as new quests.
   */
  prepare(account: Account): void
  /** Gives a new player his first coins and items. */
  welcome(account: Account): void
  /** Called whenever a player has shown a valid token. The first call of a day resets his daily quests. */
  seen(account: Account): void
  /** Hashes a password. The default function blocks the main thread until the hash is ready. */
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
   * Tokens for players who have just proved who they are. Each token works for one login, and stands for one of these
   * values:
   * - "phone:138…": the player has typed in the code sent to this phone.
   * - "carrier:138…": the mobile carrier says that the phone is the player's.
   * - "xiaomi:4711": the player's id at another channel.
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
    // The number of names has no limit here. With a limit, somebody could fill the list with guesses at invented names,
    // and `Guesses` would then block every other name. The list can't grow fast, because each guess takes a slow
    // password check.
    this.passwordGuesses = new Guesses(around.clock, Number.POSITIVE_INFINITY)
    this.passwords = new PasswordChecks(options.derive)
    this.tokens = new Passes(around, 7 * DAY, shelves('tokens'))
    this.refreshTokens = new Passes(around, 30 * DAY, shelves('refresh tokens'))
    this.proofs = new Passes(around, 10 * MINUTE)
  }

  create(profile: Partial<Profile> = {}, phone = ''): Account {
    const id = this.lastId + 1
    // The nickname has six characters, because the hall shows no more. It doesn't begin with 玩家, because some messages
    // put 玩家 before the nickname.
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

  /** The accounts that belong to a phone number. For a new number, creates an account. */
  ofPhone(phone: string): Account[] {
    const known = [...this.accounts.values()].filter((account) => account.phone === phone)
    return known.length > 0 ? known : [this.create({}, phone)]
  }

  /** The account of a player who logs in through another channel. His first login creates the account. */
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
   * Returns null for a wrong name or password. Returns 'blocked' after too many wrong passwords for this name, or while
   * too many logins wait for their password check.
   */
  async byPassword(username: string, digest: string): Promise<Account | null | 'blocked'> {
    if (username.length > LONGEST_NAME) return null
    if (this.passwords.isFull || this.passwordGuesses.isBlocked(username)) return 'blocked'
    const account = this.named(username)
    // Count this login as a wrong guess until the password has been checked. Otherwise somebody could send any number
    // of guesses at once.
    this.passwordGuesses.failed(username)
    if (!(await this.passwords.isPassword(digest, account?.password)) || !account?.password) return null
    this.passwordGuesses.forget(username)
    return account
  }

  /**
   * Sends a code to a phone. The code is valid for one purpose only, such as 'login'. Returns false, and sends nothing,
   * while too many other codes are valid.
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
   * Checks a code. A right code becomes invalid, so that it works only once. Returns 'blocked' after too many wrong
   * codes, even if a new code was sent.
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
   * Adds an account and returns the object to work with. Changes to the returned object are saved, but changes to
   * `fresh` aren't.
   */
  private add(fresh: Account): Account {
    const { id } = fresh.user
    const account = this.accounts.set(id, fresh).get(id)!
    this.lastId = Math.max(this.lastId, id)
    this.options.prepare(account)
    return account
  }
}
