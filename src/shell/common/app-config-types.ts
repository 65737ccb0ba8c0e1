import type { ConnectServer, GamingServer } from '../../framework/core/define'
import type { RechargeRecord } from '../../framework/services/mall-types'
import type { SdkConfig } from '../../sdk/core/sdk-types'

/** The app's own configuration. The SDK reads the same object. */
export interface AppConfig extends SdkConfig {
  gameId?: number
  gameName?: string
  /** The version of the packaged resources. */
  resVersion?: string
  /** The client's id, by which the lobby chooses the games and rooms that it lists for the app. */
  tree?: string
  /** The key that signs the requests to the operator's API. It must never be logged or shown. */
  secret?: string
  AppContentUrl?: string
  /** Contains the placeholders "$platform$" and "$version$". */
  HotUpdateUrlPrefix?: string
  customFaceUrl?: string
  /** The id of the VIP programme that the app shows. */
  aristocratSchemeId?: number
  onlyMainGame?: boolean
  server?: { connect?: ConnectServer | ConnectServer[]; gaming?: GamingServer | GamingServer[] }
}

export interface DressupItem {
  name: string
  /** 1 head frame, 2 card face, 3 table scene. */
  classid: number
  /** The picture's path in the bundle "dressUp". */
  url: string
}

export interface RechargeItem extends RechargeRecord {
  /** The name of a picture in the package "common". */
  image?: string
  /** The channels that offer this recharge, or "all". */
  channels?: string | string[]
}

export interface AwardItem {
  item_type: number
  item_id: number
  item_name: string
  item_num?: number
  /** A picture in the package "rewards". Without one the item has its usual icon. */
  pop_icon?: string
}

export interface Award {
  awardId: number
  desc?: string
  content?: AwardItem[]
}

export interface HotUpdateTarget {
  version: string
  /** Whether the app restarts at once to use this version. */
  restart: boolean
}
