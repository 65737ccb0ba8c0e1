import type { ConnectServer, GamingServer } from '../../framework/core/define'
import type { RechargeRecord } from '../../framework/services/mall-types'
import type { SdkConfig } from '../../sdk/core/sdk-types'

/** The app's own configuration, which is the SDK's as well. */
export interface AppConfig extends SdkConfig {
  gameId?: number
  gameName?: string
  /** Of the resources that came with the app. */
  resVersion?: string
  /** The lobby's game tree. */
  tree?: string
  /** Signs the calls of the HTTP API: never logged or shown. */
  secret?: string
  AppContentUrl?: string
  /** With "$platform$" and "$version$" in it. */
  HotUpdateUrlPrefix?: string
  customFaceUrl?: string
  /** The VIP programme that the app shows. */
  aristocratSchemeId?: number
  onlyMainGame?: boolean
  server?: { connect?: ConnectServer | ConnectServer[]; gaming?: GamingServer | GamingServer[] }
}

export interface DressupItem {
  name: string
  /** 1 head frame, 2 card face, 3 table scene. */
  classid: number
  /** Within the bundle "dressUp". */
  url: string
}

export interface RechargeItem extends RechargeRecord {
  /** In the package "common". */
  image?: string
  /** "all", or the channels that sell it. */
  channels?: string | string[]
}

export interface AwardItem {
  item_type: number
  item_id: number
  item_name: string
  item_num?: number
  /** In the package "rewards"; without it the item has its usual icon. */
  pop_icon?: string
}

export interface Award {
  awardId: number
  desc?: string
  content?: AwardItem[]
}

export interface HotUpdateTarget {
  version: string
  /** Whether the app starts again with it at once. */
  restart: boolean
}
