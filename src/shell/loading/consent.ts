import { dataStorage } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import { IDataStorageType } from '../../framework/services/data-storage-service'
import { clock } from '../../platform/base/clock'

const CONSENT = 'protocol_agree'
const LAST_ACCOUNT = 'last_login_account'

export interface LastAccount {
  uid: number
  name: string
  /** When the player last logged in, in milliseconds. */
  timestamp: number
  /** Whether the lobby has refused this account since the player's last login. */
  refused?: boolean
}

// The functions below write consent and account to disk at once, because the app may be closed in the next moment.

/** Whether the player has agreed to the user agreement and the privacy policy. */
export const hasConsent = (): boolean => dataStorage()?.get(CONSENT) === true

export function keepConsent(isGiven: boolean): void {
  if (isGiven) dataStorage()?.set(CONSENT, true, IDataStorageType.APP, 0, true)
  else dataStorage()?.remove(CONSENT, true)
}

export const lastAccount = (): LastAccount | null => dataStorage()?.get<LastAccount>(LAST_ACCOUNT) ?? null

const setAccount = (account: LastAccount) => dataStorage()?.set(LAST_ACCOUNT, account, IDataStorageType.APP, 0, true)

export function keepAccount(): void {
  const { UID: uid, name } = mySelf
  if (uid) setAccount({ uid, name, timestamp: clock.date() })
}

export function refuseAccount(): void {
  const last = lastAccount()
  if (last) setAccount({ ...last, refused: true })
}

/**
 * Whether the app may log the last player in without asking him. False if the lobby has refused his account, because he
 * must then be able to choose another one.
 */
export function mayLoginAlone(): boolean {
  const last = lastAccount()
  return !!last?.uid && !last.refused && hasConsent()
}
