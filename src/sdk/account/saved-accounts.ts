import { sdk } from '../core/ports'
import type { UserRecord } from '../core/sdk-types'
import { ToviUser } from './tovi-user'

export const isHarmonyChannel = (): boolean => (sdk.core.config.channel ?? '').toLowerCase() === 'huaweiharmony'

export const isOwnAccount = ({ is_harmony }: UserRecord): boolean => is_harmony !== true

/**
 * The accounts that the player can choose, beginning with the one that logged in last. On the HarmonyOS channel, leaves
 * out the accounts that log in through the channel's own SDK.
 */
export const usableAccounts = (): UserRecord[] =>
  ToviUser.instance.getSortedUsers().filter((user) => !isHarmonyChannel() || isOwnAccount(user))

export const accountName = ({ nick_name, username }: { nick_name?: string; username?: string } = {}): string =>
  nick_name || username || ''
