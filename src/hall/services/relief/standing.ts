import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { GameTreeHelper } from '../../rooms/game-tree-helper'

export const isShortOfCoins = (): boolean => mySelf.happybean < GameTreeHelper.getReliefBrokenLine()

/** How often `ReliefService` will still grant the player relief today. The mini-game's relief doesn't count here. */
export const reliefsLeft = (): number => getService('ReliefService')?.getReliefInfo()?.currentCount ?? 0
