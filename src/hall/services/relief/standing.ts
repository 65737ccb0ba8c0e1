import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { GameTreeHelper } from '../../rooms/game-tree-helper'

export const isBroke = (): boolean => mySelf.happybean < GameTreeHelper.getReliefBrokenLine()

/** Today, of the relief that the service grants. */
export const reliefsLeft = (): number => getService('ReliefService')?.getReliefInfo()?.currentCount ?? 0
