import { coinFlight } from './coin-flight'
import { HallSoundMgr } from './hall-sound-mgr'

/** The coins that fly from a reward to a total in the hall's windows. The table has a `FlyingCoinAni` of its own. */
export const FlyingCoinAni = coinFlight({
  url: 'ui://common/img_hpbean',
  counts: [10, 15, 20],
  scatter: 60,
  gap: 0.025,
  flight: 0.3,
  onFly: () => HallSoundMgr.instance.playAddCurrency(),
})
