import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { GameTreeHelper } from '../../rooms/game-tree-helper'

export const isShortOfCoins = (): boolean => mySelf.happybean < GameTreeHelper.getReliefBrokenLine()

/**
 * How often the player can still get free coins from `ReliefService` today. The mini-game build of this app doesn't use
 * this service.
 */
export const reliefsLeft = (): number => getService('ReliefService')?.getReliefInfo()?.currentCount ?? 0
