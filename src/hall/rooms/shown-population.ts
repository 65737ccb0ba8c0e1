import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { childrenOf, getRawRoomInfo, isRoom, isStation } from './node-props'

const [MIN_RANDOM_FACTOR, MAX_RANDOM_FACTOR] = [80, 120]
const [MIN_RANDOM_ADD, MAX_RANDOM_ADD] = [0, 10]
const CACHE_EXPIRE_SECONDS = 60
const DRIFT = 0.1

/** A number from 0 up to 1. It depends only on the seed, so it is the same on every device. */
function chance(seed: number): number {
  const wave = 10000 * Math.sin(seed)
  return wave - Math.floor(wave)
}

const between = (least: number, most: number, seed: number) => least + Math.floor(chance(seed) * (most - least + 1))

export function realPopulation(node: GameTreeNode): number {
  if (isRoom(node)) return getRawRoomInfo(node)?.getPopulation() ?? 0
  return isStation(node) ? childrenOf(node).reduce((sum, child) => sum + realPopulation(child), 0) : 0
}

/**
 * The numbers of players that the room list shows. They are close to the real numbers, and stay the same for a minute
 * at a time.
 */
export class ShownPopulation {
  private readonly cache = new Map<number, { value: number; timestamp: number; basePopulation: number }>()

  /** The number of players to show for a room in which there are `real` players. `now` is in whole seconds. */
  of(roomId: number, real: number, now: number): number {
    const last = this.cache.get(roomId)
    if (last && now - last.timestamp < CACHE_EXPIRE_SECONDS) return last.value
    const seed = 1000 * roomId + (now % 1000)
    const factor = between(MIN_RANDOM_FACTOR, MAX_RANDOM_FACTOR, seed) / 100
    const value =
      last?.basePopulation === real
        ? Math.max(real, Math.floor(last.value * (1 + DRIFT * (chance(seed) - 0.5))))
        : Math.round(real * factor + between(MIN_RANDOM_ADD, MAX_RANDOM_ADD, seed + 1))
    this.cache.set(roomId, { value, timestamp: now, basePopulation: real })
    return value
  }
}
