import { USUAL_MIN_SCORE } from '../../framework/core/room-mode'
import { activeActivity } from '../../framework/services/activity-service'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { askThen, toast } from '../../framework/ui/tell'
import { grantedByVideo } from '../../hall/common/rewarded-video'
import { isShortOfCoins } from '../../hall/services/relief/standing'
import { mGivePkgToRewards } from '../../shell/common/rewards'
import { Trace } from '../../shell/report/trace'
import { LinkJumper, UrlJumper } from '../../shell/start/url-jumper'
import { WelfareCenterModule } from './welfare-center-module'

/** When the welfare centre opens another window, that window reports this name to the analytics. */
const SCENE = '免费福利页面'

/** The activities that a link can open. In the link, the first letter of the name is small. */
const ACTIVITIES = [
  'AdWelfare',
  'NaturalMonthSignIn',
  'HourlyBenefits',
  'ActiveStar',
  'LuckSign',
  'LuckyCrit',
  'DailyShare',
  'InviteBox',
  'JoyCenter',
  'PlazaVideo',
  'Task',
  'NewFirstRecharge',
]

const openers = Object.fromEntries(
  ACTIVITIES.map((name) => [
    name.charAt(0).toLowerCase() + name.slice(1),
    () => activeActivity(name)?.show({ fromScene: SCENE }),
  ]),
)

function relief(): void {
  if (!isShortOfCoins())
    askThen('您携带的金币还很充足，赶紧前往游戏吧', () =>
      UrlJumper.jump('qzgame://goto_game?gameid=main&fromScene=幸运签到'),
    )
  else if (WelfareCenterModule.getReliefRemainCount() <= 0) toast('今日领取次数已用完，请明日再来~')
  else AppEmbedModule.instance.showRelief({ minRoomScore: USUAL_MIN_SCORE, fromScene: SCENE, roomId: 0 })
}

async function watchAd(mallId: number, openScenes: string): Promise<void> {
  Trace.logPopupNewWatchAdsReceiveHbDialog(SCENE)
  const granted = await grantedByVideo({
    adScene: '看视频领奖券',
    mallId,
    scenes: { openScenes, buyScenes: '福利中心' },
  })
  if (!granted) return
  AppEmbedModule.instance.showReciveRewardsComp(mGivePkgToRewards(granted), { isAds: true, fromScene: '福利中心广告' })
}

/** Follows the link of a row in the welfare centre. `fromScene` tells from where the welfare centre was opened. */
export function runCommand({ commandUrl, mallIds = 0 }: { commandUrl: string; mallIds?: number }, fromScene: string) {
  new LinkJumper('welfare', { ...openers, relief, watchAd: () => watchAd(mallIds, fromScene) }).jump(commandUrl)
}
