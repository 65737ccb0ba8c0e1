import { registerScript } from './platform/engine/assets'
import { type ScreenLoaders, screens } from './shell/common/screens'

// Registers the script bundles. When a bundle with this name is loaded, the function imports the bundle's code.

registerScript('script218', () => import('./game218/table/register'))
registerScript('replay218', () => import('./game218/replay/replay-provider218'))
registerScript('activitiesScript', () => import('./activities'))
registerScript('hallApp', () => import('./hall/main/hall-scene'))
// This bundle has assets but no code.
registerScript('activities', async () => {})

// Tells the shell how to load the hall's screens. The shell may not import them itself, because the folder `hall`
// builds on the folder `shell`.

Object.assign(screens, {
  HallScene: async () => (await import('./hall/main/hall-scene')).HallScene,
  HallActivityListComp: async () => (await import('./hall/main/bars/hall-activity-list-comp')).HallActivityListComp,
  AristocratLevelComp: async () => (await import('./hall/services/vip/aristocrat-level-comp')).AristocratLevelComp,
  roomMgr: async () => (await import('./hall/rooms/room-mgr')).roomMgr,
  GameTreeHelper: async () => (await import('./hall/rooms/game-tree-helper')).GameTreeHelper,
  GameRuleComp: async () => (await import('./hall/rooms/game-rule-comp')).GameRuleComp,
  PopupLoader: async () => (await import('./hall/services/relief/popup-loader')).PopupLoader,
  ReliefMainComp: async () => (await import('./hall/services/relief/relief-main-comp')).ReliefMainComp,
  ReceiveRewardsComp: async () => (await import('./hall/services/rewards/receive-rewards-comp')).ReceiveRewardsComp,
  ShopMainComp: async () => (await import('./hall/services/shop/shop-main-comp')).ShopMainComp,
  ShopWinComp: async () => (await import('./hall/services/shop/shop-win-comp')).ShopWinComp,
  UserInfoMainComp: async () => (await import('./hall/services/profile/user-info-main-comp')).UserInfoMainComp,
  AristocratComp: async () => (await import('./hall/services/vip/aristocrat-comp')).AristocratComp,
  AristocratScoreComp: async () => (await import('./hall/services/vip/aristocrat-score-comp')).AristocratScoreComp,
  AristocratTrumpetComp: async () =>
    (await import('./hall/services/vip/aristocrat-trumpet-comp')).AristocratTrumpetComp,
  HonoraryTitleComp: async () => (await import('./hall/services/titles/honorary-title-comp')).HonoraryTitleComp,
  HeadFrameComp: async () => (await import('./hall/services/dress-up/head-frame-comp')).HeadFrameComp,
  DressupMgr: async () => (await import('./hall/services/dress-up/dressup-mgr')).DressupMgr,
} satisfies ScreenLoaders)
