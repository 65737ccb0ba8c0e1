import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { type HttpOutcome, httpRequest } from '../../platform/io/http'
import { getReplayDownload, getReplayInfoByDate, type Reply, type SignOptions } from '../../sdk/http'
import { refusalText } from '../../sdk/http/failure-text'
import { ask } from '../core/ask'
import { CMD } from '../core/cmd'
import { M_ERR_NONE } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import type { Service } from '../core/service-center'

/** Which recording is watched, and from whose seat. */
export interface ReplayContext {
  uuid: string
  mainUid: number
}

export interface PlayModeDesc {
  modeName: string
  roomTypeName: string
}

/** What a game provides so that its recordings can be watched. */
export interface ReplayProvider<Replay = unknown> {
  isSupported(): boolean
  buildDownloadOptions(replayId: string): { params: Parameters<typeof getReplayDownload>[0]; header?: SignOptions }
  parseReplay(bytes: Uint8Array, uid: number): Replay
  getPlayModeDesc?(playMethod: number, roomType: number): PlayModeDesc
}

const TIMEOUT = 30000

/** Lists the games' recordings, downloads their files and opens replays. */
export class ReplayService implements Service {
  /** Static, because a game's script may register its provider before the service exists. */
  private static readonly providers = new Map<number, ReplayProvider>()
  readonly name = 'ReplayService'
  private readonly files = new Map<string, Uint8Array>()
  private current: number | null = null

  static registerProviderStatic(gameId: number, provider: ReplayProvider): void {
    if (ReplayService.providers.has(gameId)) logger.warn(`[ReplayService] gameId ${gameId} 已注册 provider，覆盖`)
    ReplayService.providers.set(gameId, provider)
  }

  get isInReplayScene(): boolean {
    return this.current !== null
  }

  /** Forgets the files but keeps the providers, because the games' scripts register their providers only once. */
  onLogout(): void {
    this.files.clear()
    this.current = null
  }

  isSupported(gameId: number): boolean {
    return ReplayService.providers.get(gameId)?.isSupported() ?? false
  }

  getPlayModeDesc(gameId: number, playMethod: number, roomType: number): Partial<PlayModeDesc> {
    return ReplayService.providers.get(gameId)?.getPlayModeDesc?.(playMethod, roomType) ?? {}
  }

  /** Lists the recordings of a day or, without `date`, the newest. Rejects with a text for the player. */
  getReplayList<T>(gameId: number, date?: string): Promise<T[]> {
    return ask<T[]>((hear) => getReplayInfoByDate({ game_id: gameId, date }, hear))
  }

  /** Opens the game's replay scene, which then asks for the file by `getReplayData`. */
  async openReplay(gameId: number, replayCtx: ReplayContext): Promise<void> {
    this.current = gameId
    laterSingletons.logic.handle(CMD.EnterReplay, { gameId, replayCtx })
  }

  exitReplay(): void {
    if (this.current === null) return
    this.current = null
    laterSingletons.logic.handle(CMD.ExitReplay)
  }

  /** Gives a recording, parsed by the game's provider. The file is downloaded only the first time. */
  async getReplayData<T>(gameId: number, replayId: string, uid = theMyself.getId()): Promise<T> {
    const key = `${gameId}:${replayId}`
    try {
      const provider = ReplayService.providers.get(gameId)
      if (!provider) throw new Error(`[ReplayService] 未注册 gameId=${gameId} 的 provider`)
      const bytes = this.files.get(key) ?? (await download(provider, replayId))
      this.files.set(key, bytes)
      return provider.parseReplay(bytes, uid) as T
    } catch (error) {
      // Forget the file, which may be damaged, so that the next call downloads it again.
      this.files.delete(key)
      const reason = error instanceof Error ? error.message : String(error)
      mvc.send(EVT.ReplayEnterFailed, { gameId, replayId, reason })
      throw error
    }
  }

  clearCache(gameId: number, replayId: string): void {
    this.files.delete(`${gameId}:${replayId}`)
  }
}

async function download(provider: ReplayProvider, replayId: string): Promise<Uint8Array> {
  const { params, header } = provider.buildDownloadOptions(replayId)
  const reply = await new Promise<Reply>((resolve) => getReplayDownload(params, header, resolve))
  if (reply.code !== M_ERR_NONE) throw new Error(refusalText(reply))
  const { download_token: token } = (reply.data ?? {}) as { download_token?: { private_download_url?: string } }
  const url = token?.private_download_url
  if (!url) throw new Error('[ReplayService] 回放文件下载路径错误！')

  const outcome = await new Promise<HttpOutcome>((done) => httpRequest({ method: 'GET', url, timeout: TIMEOUT }, done))
  if (outcome.kind !== 'reply') throw new Error('[ReplayService] 网络错误')
  if (outcome.status < 200 || outcome.status > 299)
    throw new Error(`[ReplayService] 回放文件下载失败, HTTP ${outcome.status}`)
  return outcome.body
}
