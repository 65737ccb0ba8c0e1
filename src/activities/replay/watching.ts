import { getService } from '../../framework/core/service-center'
import type { ReplayService } from '../../framework/services/replay-service'
import type { FuiComp } from '../../framework/ui/fui-comp'
import { toast } from '../../framework/ui/tell'
import type { GameCode } from './game-code'

export const REPLAY_PACKS = [{ bundle: 'activities', path: 'actReplay/actReplay' }]

/** The service for recordings. If there is none, the player is told. */
export function replayService(): ReplayService | null {
  const service = getService('ReplayService')
  if (!service) toast('回放服务未就绪')
  return service ?? null
}

const opening = new WeakSet<FuiComp>()

/**
 * Opens a recording in place of `screen`. Does nothing if `screen` is already being replaced by a recording. The game
 * downloads the recording itself.
 */
export async function watch(screen: FuiComp, { gameId, ...context }: GameCode): Promise<void> {
  const service = !opening.has(screen) && replayService()
  if (!service) return
  opening.add(screen)
  try {
    await service.openReplay(gameId, context)
    screen.dispose()
  } catch (failure) {
    toast((typeof failure === 'string' && failure) || '暂无回放数据！')
  }
  opening.delete(screen)
}
