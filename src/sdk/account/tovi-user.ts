import { clock } from '../../platform/base/clock'
import { guarded, reportError } from '../../platform/base/errors'
import { secureStore, storage } from '../../platform/engine/storage'
import { ToviBridge } from '../bridge/tovi-bridge'
import type { UserRecord } from '../core/sdk-types'

const USERS = 'tovi_users_map'
const LAST_USER = 'tovi_last_user_id'
const tokensOf = (id: string) => `tovi_tokens_${id}`
/** The storage key for the time of this account's last login. All tabs of the browser share this value. */
const loginOf = (id: string) => `tovi_login_${id}`

type Id = number | string

/**
 * The accounts that have logged in on this device. Their tokens are only in the secure store. Other tabs of the browser
 * write to the same stores, so each tab writes only the account that it changes.
 */
export class ToviUser {
  private static only?: ToviUser
  static get instance(): ToviUser {
    ToviUser.only ??= new ToviUser()
    return ToviUser.only
  }

  /** The id that the server has given to this device. */
  deviceId?: string
  private users = new Map<string, UserRecord>()
  private lastId = ''
  /**
   * When the last user logged in in this browser tab; null if he hasn't logged in since the page was loaded. If another
   * time is stored under `loginOf`, his last login was made in another tab or before the page was loaded.
   */
  private loginTime: string | null = null
  /** The last write to the secure store. Each write waits for the write before it, so that the newest value stays. */
  private writing: Promise<void> = Promise.resolve()

  /** Loads the accounts and the device id. Never throws: accounts that can't be read are left out. */
  async loadFromStorage(): Promise<void> {
    await this.loadUsers()
    this.deviceId = (await ToviBridge.getDeviceId()) ?? undefined
    this.lastId = storage.get(LAST_USER) ?? ''
  }

  /**
   * Loads the accounts. The list is complete at once, but the accounts have their tokens only when the promise
   * resolves.
   */
  async loadUsers(): Promise<void> {
    this.users = readUsers()
    await this.writing
    await Promise.all([...this.users].map(([id, record]) => this.addTokens(id, record)))
  }

  saveToStorage(id = this.lastId): void {
    const stored = readUsers()
    const { oauth_token, refresh_token, ...record } = this.users.get(id) ?? {}
    if (this.users.has(id)) stored.set(id, record as UserRecord)
    else stored.delete(id)
    guarded('account store', () => storage.set(USERS, JSON.stringify(Object.fromEntries(stored))))
  }

  get count(): number {
    return this.users.size
  }

  /** The id of the player who logged in last; "" when there is none. */
  get lastUserId(): string {
    return this.lastId
  }

  /** Stores the account that has just logged in, and remembers it as the last user. */
  setUser(record: UserRecord): void {
    if (record.user_id == null) return
    const id = String(record.user_id)
    this.lastId = id
    const time = String(clock.date())
    this.loginTime = time
    guarded('account store', () => {
      storage.set(LAST_USER, id)
      storage.set(loginOf(id), time)
    })
    this.put(id, record)
  }

  getUser(id: Id): UserRecord | undefined {
    return this.users.get(String(id))
  }

  updateUser(id: Id, fields: Partial<UserRecord>): void {
    const record = this.getUser(id)
    if (record) this.put(String(id), { ...record, ...fields } as UserRecord)
  }

  /**
   * Stores the tokens that the server has given in exchange for `refreshToken`. Call this even if the player has
   * cancelled the login, because the server may not accept the old token again.
   */
  renewed(refreshToken: string, fields?: Partial<UserRecord> | null): void {
    const owner = this.getAllUsers().find(({ refresh_token }) => refresh_token === refreshToken)
    if (owner && fields) this.updateUser(owner.user_id, fields)
  }

  /** Whether the account has a verified real name. Without `id`, this is the last user's account. */
  isRealName(id: Id = this.lastId): boolean {
    return this.getUser(id)?.is_real_name === true
  }

  deleteUser(id: Id): void {
    const key = String(id)
    this.users.delete(key)
    if (this.lastId === key) this.lastId = ''
    this.saveToStorage(key)
    if (storage.get(LAST_USER) === key) storage.remove(LAST_USER)
    storage.remove(loginOf(key))
    this.write(() => secureStore.remove(tokensOf(key)))
  }

  /**
   * Deletes the last user's account from this device if his last login was made in this browser tab since the page was
   * loaded. Otherwise his account stays on the device, and only this tab forgets him.
   */
  endLogin(): void {
    if (!this.lastId) return
    if (storage.get(loginOf(this.lastId)) === this.loginTime) this.deleteUser(this.lastId)
    else this.lastId = ''
  }

  getLoginUser(): UserRecord | undefined {
    return this.users.get(this.lastId)
  }

  getAllUsers(): UserRecord[] {
    return [...this.users].sort(([a], [b]) => Number(a) - Number(b)).map(([, record]) => record)
  }

  /** All accounts, beginning with that of the last user. */
  getSortedUsers(): UserRecord[] {
    const last = this.getLoginUser()
    const all = this.getAllUsers()
    return last ? [last, ...all.filter((record) => record !== last)] : all
  }

  clear(): void {
    for (const id of this.users.keys()) this.deleteUser(id)
    this.lastId = ''
    storage.remove(USERS)
    storage.remove(LAST_USER)
  }

  private put(id: string, record: UserRecord): void {
    this.users.set(id, record)
    this.saveToStorage(id)
    const { oauth_token, refresh_token } = record
    this.write(() => secureStore.set(tokensOf(id), JSON.stringify({ oauth_token, refresh_token })))
  }

  private write(change: () => Promise<void>): void {
    this.writing = this.writing.then(change).catch((error) => reportError(error, 'account tokens'))
  }

  /**
   * Adds the stored tokens to an account. An account without tokens stays in the list, but the quick login doesn't work
   * for it.
   */
  private async addTokens(id: string, record: UserRecord): Promise<void> {
    try {
      const tokens = await secureStore.get(tokensOf(id))
      // Drop the stored tokens if a login has replaced the record meanwhile.
      if (tokens && this.users.get(id) === record) this.users.set(id, { ...record, ...JSON.parse(tokens) })
    } catch (error) {
      // Don't report a syntax error itself: its message would quote the tokens.
      reportError(error instanceof SyntaxError ? new Error('not JSON') : error, 'account tokens')
    }
  }
}

function readUsers(): Map<string, UserRecord> {
  try {
    const stored = JSON.parse(storage.get(USERS) ?? '{}') as Record<string, UserRecord | null>
    return new Map(Object.entries(stored).filter((entry): entry is [string, UserRecord] => !!entry[1]?.user_id))
  } catch {
    return new Map()
  }
}
