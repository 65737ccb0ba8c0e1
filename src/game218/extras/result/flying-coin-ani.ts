import { coinFlight } from '../../../hall/common/coin-flight'
import { GameSoundManager } from '../../table/sound/game-sound-manager'

/** At the end of a hand, from a loser's head to a winner's. */
export const FlyingCoinAni = coinFlight({
  url: 'ui://gCommon/img_hpbean',
  counts: [8, 12, 15],
  scatter: 70,
  gap: 0.05,
  flight: 0.5,
  onFly: () => GameSoundManager.instance.playAddCurrency(),
})
