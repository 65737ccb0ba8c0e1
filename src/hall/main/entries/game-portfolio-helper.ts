import { configMgr } from '../../../framework/managers/config-mgr'
import { mySelf } from '../../../framework/managers/my-self'

interface PortfolioGame {
  gameId: number
  sort: number
  /** The game is recommended to players who registered in these provinces. */
  provinceReco?: number[]
}

const portfolio = () => configMgr.getConfig<{ defaultReco?: number; gameList?: PortfolioGame[] }>('gamePortfolio')

/** Reads the operator's list of the other games in the app. */
export const GamePortfolioHelper = {
  getGameList: (): PortfolioGame[] => [...(portfolio()?.gameList ?? [])].sort((a, b) => a.sort - b.sort),

  getDefaultReco: (): number => portfolio()?.defaultReco ?? 0,

  getRecommendGameId(): number {
    const province = Number.parseInt(String(mySelf.tag.PT_USER_REGISTER_PROVINCE_I), 10)
    const local = this.getGameList().find(({ provinceReco }) => provinceReco?.includes(province))
    return local?.gameId ?? this.getDefaultReco()
  },
}
