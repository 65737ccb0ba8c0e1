import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { type ReplayContext, type ReplayProvider, ReplayService } from '../../framework/services/replay-service'
import { withWaiting } from '../../framework/ui/tell'
import { FramePlayMethodDesc, FrameRoomTypeDesc, GameShare } from '../client/global-def'
import { gameScreens } from '../client/screens'
import type { ReplayData } from './replay-data'
import { ReplayMainScene } from './replay-main-scene'
import { isOfAnotherVersion, ReplayParseRgf } from './replay-parse-rgf'

/**
 * The characters that the id of a recording can have. Players type in the id, and it becomes part of a signed request,
 * so it is checked first.
 */
const FILE_ID = /^[A-Za-z0-9{}-]+$/

/** Tells `ReplayService` where the game's recordings lie, how to read them, and which screen shows them. */
export class ReplayProvider218 implements ReplayProvider<ReplayData> {
  static readonly instance = new ReplayProvider218()

  isSupported(): boolean {
    return true
  }

  buildDownloadOptions(file_id: string) {
    if (!FILE_ID.test(file_id)) throw new Error('对局号错误')
    return {
      params: { oss_type: 1, file_type: 'gamesave', path: `gamesave/${GameShare.GAME_ID}/`, file_id, format: 'rgf' },
      header: { version: 'v3.2' },
    }
  }

  /** A file of another version is shown anyway if a hand can be read from it. */
  parseReplay(bytes: Uint8Array, mainUid: number): ReplayData {
    const isForeign = isOfAnotherVersion(bytes)
    try {
      const { replayData } = new ReplayParseRgf(bytes, mainUid)
      if (isForeign && replayData.allSteps.length === 0) throw new RangeError('no message that is known')
      return replayData
    } catch (cause) {
      logger.error('[ReplayProvider218] 回放解析失败', cause)
      throw new Error(isForeign ? '不支持该版本的回放文件' : '回放文件已损坏', { cause })
    }
  }

  getPlayModeDesc(playMethod: number, roomType: number) {
    return { modeName: FramePlayMethodDesc[playMethod] ?? '', roomTypeName: FrameRoomTypeDesc[roomType] ?? '' }
  }

  async openReplay({ uuid, mainUid }: ReplayContext): Promise<ReplayMainScene> {
    const service = getService('ReplayService')
    if (!service) throw new Error('ReplayService 未注册，无法启动回放')
    const loading = service.getReplayData<ReplayData>(GameShare.GAME_ID, uuid, mainUid)
    const replayData = await withWaiting(loading, () => service.exitReplay())
    return ReplayMainScene.mountToRoot(true, { replayData })
  }
}

ReplayService.registerProviderStatic(GameShare.GAME_ID, ReplayProvider218.instance)
gameScreens.ReplayProvider218 = ReplayProvider218
