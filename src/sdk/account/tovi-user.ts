import { guarded, reportError } from '../../platform/base/errors'
import { secureStore, storage } from '../../platform/engine/storage'
import { ToviBridge } from '../bridge/tovi-bridge'
import type { UserRecord } from '../core/sdk-types'

const USERS = 'tovi_users_map'
const LAST_USER = 'tovi_last_user_id'
const tokensOf = (id: string) => `tovi_tokens_${id}`

type Id = number | string

/** The accounts that have logged in on this device. Their tokens lie in the secure store only. */
export class ToviUser {
  private static only?: ToviUser
  static get instance(): ToviUser {
    ToviUser.only ??= new ToviUser()
    return ToviUser.only
  }

  /** Given out by the server, once for a device. */
  deviceId?: string
  private users = new Map<string, UserRecord>()
  private lastId = ''
  /** One write follows the other, so that the last one counts. */
  private writing: Promise<void> = Promise.resolve()

  /** Never fails: what can't be read is not there. */
  async loadFromStorage(): Promise<void> {
    this.users = readUsers()
    await Promise.all([...this.users].map(([id, record]) => this.addTokens(id, record)))
    this.deviceId = (await ToviBridge.getDeviceId()) ?? undefined
    this.lastId = storage.get(LAST_USER) ?? ''
  }

  saveToStorage(): void {
    const plain = [...this.users].map(([id, { oauth_token, refresh_token, ...record }]) => [id, record])
    guarded('account store', () => {
      storage.set(USERS, JSON.stringify(Object.fromEntries(plain)))
      storage.set(LAST_USER, this.lastId)
    })
  }

  get count(): number {
    return this.users.size
  }

  /** "" when nobody has logged in last. */
  get lastUserId(): string {
    return this.lastId
  }

  /** Keeps the account that has just logged in. */
  setUser(record: UserRecord): void {
    if (record.user_id == null) return
    this.lastId = String(record.user_id)
    this.put(this.lastId, record)
  }

  getUser(id: Id): UserRecord | undefined {
    return this.users.get(String(id))
  }

  updateUser(id: Id, fields: Partial<UserRecord>): void {
    const record = this.getUser(id)
    if (record) this.put(String(id), { ...record, ...fields } as UserRecord)
  }

  /** Of the last user when none is named. */
  isRealName(id: Id = this.lastId): boolean {
    return this.getUser(id)?.is_real_name === true
  }

  deleteUser(id: Id): void {
    const key = String(id)
    this.users.delete(key)
    if (this.lastId === key) this.lastId = ''
    this.saveToStorage()
    this.write(() => secureStore.remove(tokensOf(key)))
  }

  getLoginUser(): UserRecord | undefined {
    return this.users.get(this.lastId)
  }

  getAllUsers(): UserRecord[] {
    return [...this.users].sort(([a], [b]) => Number(a) - Number(b)).map(([, record]) => record)
  }

  /** The last user first. */
  getSortedUsers(): UserRecord[] {
    const last = this.getLoginUser()
    const all = this.getAllUsers()
    return last ? [last, ...all.filter((record) => record !== last)] : all
  }

  clear(): void {
    for (const id of this.users.keys()) this.write(() => secureStore.remove(tokensOf(id)))
    this.users.clear()
    this.lastId = ''
    storage.remove(USERS)
    storage.remove(LAST_USER)
  }

  private put(id: string, record: UserRecord): void {
    this.users.set(id, record)
    this.saveToStorage()
    const { oauth_token, refresh_token } = record
    this.write(() => secureStore.set(tokensOf(id), JSON.stringify({ oauth_token, refresh_token })))
  }

  private write(change: () => Promise<void>): void {
    this.writing = this.writing.then(change).catch((error) => reportError(error, 'account tokens'))
  }

  /** An account without them stays in the list; it only can't log in from there. */
  private async addTokens(id: string, record: UserRecord): Promise<void> {
    try {
      const tokens = await secureStore.get(tokensOf(id))
      // A login may have come in between.
      if (tokens && this.users.get(id) === record) this.users.set(id, { ...record, ...JSON.parse(tokens) })
    } catch (error) {
      // The message of a syntax error would quote the tokens.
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
