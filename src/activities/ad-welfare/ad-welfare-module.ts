import { configMgr } from '../../framework/managers/config-mgr'
import { timesLeft } from '../../hall/common/purchase'
import { createRedTip } from '../../shell/common/red-tip'
import { type Extra, type NextExtra, nextExtra } from './extra-reward'

interface Config {
  ruleContent?: string
  /** The mall item that each video gives. */
  randomMallId?: { mallId: number; desc: string }
  extraMallId?: Record<string, number>
}

const extras = (): Extra[] =>
  Object.values(ADWelfareModule.getADWelfare().extraMallId ?? {}).map((mallId) => ({
    mallId,
    isTaken: timesLeft(mallId) <= 0,
  }))

export const ADWelfareModule = {
  redTip: createRedTip(),

  getADWelfare: (): Config => configMgr.getConfig<Config>('adWelfare') ?? {},

  getRandomMallId: (): number => ADWelfareModule.getADWelfare().randomMallId?.mallId ?? 0,

  /** How many videos the player can still watch today. */
  getAdWelfareCount: (): number => timesLeft(ADWelfareModule.getRandomMallId()),

  getNextExtra: (): NextExtra | null => nextExtra(ADWelfareModule.getAdWelfareCount(), extras()),

  /**
   * How many videos the player can still watch today. After the last video, how many extra rewards he can still claim.
   */
  getClaimsLeft: (): number => ADWelfareModule.getAdWelfareCount() || extras().filter(({ isTaken }) => !isTaken).length,

  refreshRedTip(): void {
    const left = ADWelfareModule.getAdWelfareCount()
    if (left > 0) ADWelfareModule.redTip.showNumTip(left)
    else ADWelfareModule.redTip.clear()
  },
}
