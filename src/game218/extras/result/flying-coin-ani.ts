import { coinFlight } from '../../../hall/common/coin-flight'
import { GameSoundManager } from '../../table/sound/game-sound-manager'

/** The coins that fly from a loser's picture to a winner's at the end of a hand. */
export const FlyingCoinAni = coinFlight({
  url: 'ui://gCommon/img_hpbean',
  counts: [8, 12, 15],
  scatter: 70,
  gap: 0.05,
  flight: 0.5,
  onFly: () => GameSoundManager.instance.playAddCurrency(),
})
