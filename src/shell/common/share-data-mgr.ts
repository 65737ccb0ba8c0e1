/** What the player invites others to when he shares a link. */
export enum ShareType {
  common = 'common',
  box = 'box',
  inviteBox = 'inviteBox',
  team = 'team',
}

export enum PlazaGuideMode {
  Classic = 'classic',
}

export const PlazaGuideDef = {
  PlazaGuideMode,
  /** The key under which the device remembers that the player has completed the guide. */
  NEW_PLAYER_GUIDE_JINGDIAN_KEY: 'NewPlayerGuideJingDian',
} as const

/** The room list that the player had open last. */
export interface RoomListPlace {
  stationId: number
  gameId: number
  playMethod: string
  playMethods: string[]
}

/** Values that one screen sets and another reads. They are kept in memory until the app is closed. */
export class ShareDataMgr {
  private static _instance: ShareDataMgr | undefined

  static get instance(): ShareDataMgr {
    ShareDataMgr._instance ??= new ShareDataMgr()
    return ShareDataMgr._instance
  }

  lastLeftPlazaReason: '' | 'game' | 'replay' = ''
  /** When the hall was closed, in milliseconds of `clock.now()`. */
  hallExitTime = 0
  /** Whether the gifts for the player's first login have been shown, or skipped because he went to a friend's room. */
  bShowFirstLoginRewards = false
  lastRoomData: RoomListPlace | null = null
  /** Whether the loading screen has finished before in this run of the app. */
  loadingLoaded = false
  /** The lobby has refused the saved account, so the player must choose an account himself. */
  wasRefused = false
  /** Whether a newer version of the app is there, and whether the player must install it to go on. */
  newerApp: 'none' | 'offered' | 'forced' = 'none'
  /** The coins in the player's asset bank, as the lobby last reported them. */
  assetBankHbBalance = 0
}
