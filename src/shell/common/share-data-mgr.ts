/** For what a link to the game is shared. */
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
  /** Kept on the device once the guide was completed. */
  NEW_PLAYER_GUIDE_JINGDIAN_KEY: 'NewPlayerGuideJingDian',
} as const

/** Which room list the player had open. */
export interface RoomListPlace {
  stationId: number
  gameId: number
  playMethod: string
  playMethods: string[]
}

/** Small facts that screens leave for each other, for one run of the app. */
export class ShareDataMgr {
  private static _instance: ShareDataMgr | undefined

  static get instance(): ShareDataMgr {
    ShareDataMgr._instance ??= new ShareDataMgr()
    return ShareDataMgr._instance
  }

  lastLeftPlazaReason: '' | 'game' | 'replay' = ''
  /** When the hall was closed, in milliseconds. */
  hallExitTime = 0
  /** The hall has dealt with the player's first login. */
  bShowFirstLoginRewards = false
  lastRoomData: RoomListPlace | null = null
  /** The loading screen has been through once. */
  loadingLoaded = false
  /** The lobby has turned the saved account away: the player chooses with which one he goes on. */
  wasRefused = false
  /** A newer app is there, and whether the player can go on without it. */
  newerApp: 'none' | 'offered' | 'forced' = 'none'
  /** Coins in the asset bank, as of the last login. */
  assetBankHbBalance = 0
}
