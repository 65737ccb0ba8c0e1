import { coinFlight } from './coin-flight'
import { HallSoundMgr } from './hall-sound-mgr'

/** What was won flies into the player's purse. */
export const FlyingCoinAni = coinFlight({
  url: 'ui://common/img_hpbean',
  counts: [10, 15, 20],
  scatter: 60,
  gap: 0.025,
  flight: 0.3,
  onFly: () => HallSoundMgr.instance.playAddCurrency(),
})
