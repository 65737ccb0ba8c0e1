import { random } from '../../platform/base/random'
import type { Node } from '../../platform/engine/node'
import { UiLoader } from '../../platform/ui/loader'
import { chain } from '../../platform/ui/tween'

const SIZE = 50

export interface CoinFlightLook {
  url: string
  /** How many coins fly for an amount up to 100,000, for one up to 1,000,000, and for a higher one. */
  counts: readonly [number, number, number]
  /**
   * Each coin appears at a random place, at most this many pixels (in x and in y) from the origin of the object where
   * the flight starts.
   */
  scatter: number
  /** Seconds from one coin to the next. */
  gap: number
  /** Seconds that each coin flies. */
  flight: number
  /** Seconds until the first coin appears. */
  delay?: number
  /** A new coin grows for this many seconds, and then shrinks back for as many. */
  pop?: number
  /** Called when the first coin takes off. */
  onFly(): void
}

/** An animation of coins that appear around the source's origin and fly into the middle of the target. */
export function coinFlight(look: CoinFlightLook) {
  const { delay = 0.1, pop = 0.13 } = look
  const flying = new Set<UiLoader>()
  const scatter = (): number => (random() * 2 - 1) * look.scatter

  function launch(index: number, source: Node, target: Node): void {
    const coin = source.addChild(new UiLoader())
    flying.add(coin)
    coin.setSize(SIZE, SIZE)
    coin.setPivot(0.5, 0.5, true)
    coin.setPosition(scatter(), scatter())
    coin.setScale(0)
    coin.touchable = false
    coin.url = look.url

    const land = () => {
      flying.delete(coin)
      coin.dispose()
    }
    const fly = () => {
      if (target.isDisposed) return land()
      if (index === 0) look.onFly()
      const middle = target.localToGlobal(target.width / 2, target.height / 2)
      chain(coin)
        .to(look.flight, { ...source.globalToLocal(middle.x, middle.y), scale: 0.5 }, { ease: 'quartIn' })
        .call(land)
    }
    chain(coin)
      .wait(delay + look.gap * index)
      .to(pop, { scale: 1.3 })
      .to(pop, { scale: 1 })
      .wait(0.2)
      .call(fly)
  }

  return {
    play(amount: number, source: Node, target: Node): void {
      const count = look.counts[amount <= 100000 ? 0 : amount <= 1000000 ? 1 : 2]
      for (let index = 0; index < count; index++) launch(index, source, target)
    },

    dispose(): void {
      for (const coin of flying) coin.dispose()
      flying.clear()
    },
  }
}
