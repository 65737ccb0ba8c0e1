import { registerScript } from './platform/engine/assets'
import { screens } from './shell/common/screens'

// The script bundles: what a bundle of that name runs when it is loaded.

registerScript('script218', () => import('./game218/table/register'))
registerScript('replay218', () => import('./game218/replay/replay-provider218'))
registerScript('activitiesScript', () => import('./activities'))
registerScript('hallApp', () => import('./hall/main/hall-scene'))
// It has no code of its own, and the hall asks for it.
registerScript('activities', async () => {})

// What the shell opens of the storeys above it.

screens.HallScene = async () => (await import('./hall/main/hall-scene')).HallScene
screens.HallActivityListComp = async () =>
  (await import('./hall/main/bars/hall-activity-list-comp')).HallActivityListComp
screens.AristocratLevelComp = async () =>
  (await import('./hall/services/vip/aristocrat-level-comp')).AristocratLevelComp
screens.roomMgr = async () => (await import('./hall/rooms/room-mgr')).roomMgr
screens.GameTreeHelper = async () => (await import('./hall/rooms/game-tree-helper')).GameTreeHelper
screens.GameRuleComp = async () => (await import('./hall/rooms/game-rule-comp')).GameRuleComp
screens.PopupLoader = async () => (await import('./hall/services/relief/popup-loader')).PopupLoader
screens.ReliefMainComp = async () => (await import('./hall/services/relief/relief-main-comp')).ReliefMainComp
screens.ReceiveRewardsComp = async () =>
  (await import('./hall/services/rewards/receive-rewards-comp')).ReceiveRewardsComp
screens.ShopMainComp = async () => (await import('./hall/services/shop/shop-main-comp')).ShopMainComp
screens.ShopWinComp = async () => (await import('./hall/services/shop/shop-win-comp')).ShopWinComp
screens.UserInfoMainComp = async () => (await import('./hall/services/profile/user-info-main-comp')).UserInfoMainComp
screens.AristocratComp = async () => (await import('./hall/services/vip/aristocrat-comp')).AristocratComp
screens.AristocratScoreComp = async () =>
  (await import('./hall/services/vip/aristocrat-score-comp')).AristocratScoreComp
screens.AristocratTrumpetComp = async () =>
  (await import('./hall/services/vip/aristocrat-trumpet-comp')).AristocratTrumpetComp
screens.HonoraryTitleComp = async () => (await import('./hall/services/titles/honorary-title-comp')).HonoraryTitleComp
screens.HeadFrameComp = async () => (await import('./hall/services/dress-up/head-frame-comp')).HeadFrameComp
screens.DressupMgr = async () => (await import('./hall/services/dress-up/dressup-mgr')).DressupMgr
