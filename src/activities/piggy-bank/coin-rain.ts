/*
 * Drops coins in waves from above the pig into it and makes the pig wobble as they land. Each new
 * piggy bank or amount starts the rain afresh, after the old coins and the wobble have been
 * removed.
 */
import { clock } from '../../platform/base/clock'
import { random } from '../../platform/base/random'
import { UiLoader } from '../../platform/ui/loader'
import type { UiObject } from '../../platform/ui/object'
import { killTweens, tween, tweenValue } from '../../platform/ui/tween'
import { isAlreadyFull, isReachedTakeOut, type Tier } from './tiers'

const COIN_COUNT = 24
const COIN_SIZE = 40
const WAVE_SIZE = 6
const WAVE_INTERVAL = 0.14
/** Milliseconds between two wobbles of the pig. */
const WOBBLE_REST = 150

/**
 * A random spot around the given one. Half the coin's size is subtracted because x and y place its
 * corner, not its centre.
 */
const near = (spot: UiObject, width: number, height: number) => ({
  x: spot.x - COIN_SIZE / 2 + (random() * 2 - 1) * width,
  y: spot.y - COIN_SIZE / 2 + (random() * 2 - 1) * height,
})

/** Lets coins fall into the pig. The fuller the piggy bank, the more coins fall. */
export class CoinRain {
  private coins: UiLoader[] = []
  private shown = ''
  private wobbledAt = 0

  constructor(private readonly stage: Record<'img_bigPig' | 'node_startPos' | 'node_endPos', UiObject>) {}

  /** Lets the coins fall. Does nothing if the last call was for the same piggy bank with the same amount. */
  show(tier: Tier): void {
    const shown = `${tier.id} ${tier.savingValue}`
    if (shown === this.shown) return
    this.shown = shown
    for (const coin of this.coins) coin.dispose()
    killTweens(this.stage.img_bigPig)
    this.stage.img_bigPig.rotation = 0
    // Gives 48 coins for a full piggy bank, 24 for one that can be broken and 12 below that; an
    // empty one gets none.
    const share = isAlreadyFull(tier) ? 2 : isReachedTakeOut(tier) ? 1 : 0.5
    this.coins = Array.from({ length: tier.savingValue > 0 ? COIN_COUNT * share : 0 }, (_, index) => this.drop(index))
  }

  private drop(index: number): UiLoader {
    const { img_bigPig: pig, node_startPos, node_endPos } = this.stage
    const coin = Object.assign(new UiLoader(), near(node_startPos, 60, 35), { touchable: false, visible: false })
    coin.setSize(COIN_SIZE, COIN_SIZE)
    coin.url = 'ui://common/img_hpbean'
    // Taking the pig's own place in the order puts the coin behind the pig, so it seems to vanish
    // inside.
    pig.parent?.addChildAt(coin, pig.parent.children.indexOf(pig))
    tween<UiObject>(coin, 0.3 + random() * 0.12, near(node_endPos, 30, 20), {
      delay: Math.floor(index / WAVE_SIZE) * WAVE_INTERVAL + random() * 0.05,
      ease: 'quadIn',
      // Until its wave begins, the coin would otherwise hang visibly at the start.
      onStart: () => {
        coin.visible = true
      },
      onEnd: () => {
        coin.dispose()
        this.wobble(pig)
      },
    })
    return coin
  }

  private wobble(pig: UiObject): void {
    if (clock.now() - this.wobbledAt < WOBBLE_REST) return
    this.wobbledAt = clock.now()
    // One and a half swings of at most 4 degrees that fade out. At t = 1 the angle is 0, so the
    // pig ends upright.
    const turn = (t: number) => {
      pig.rotation = 4 * Math.sin(3 * Math.PI * t) * (1 - t)
    }
    killTweens(pig)
    tweenValue(pig, 0.32, 0, 1, turn, { ease: 'linear' })
  }
}
