import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { randomInt } from '../../platform/base/random'
import { type HttpOutcome, httpRequest } from '../../platform/io/http'
import { BRIDGE_EVENT_PLATFORM_NETCHANGE } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { define, STGKEY, site } from '../core/define'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import { timer } from '../core/timer'

interface Picture {
  /** A data address that contains the picture itself, so that the picture shows without a network. */
  url: string
  /** When the picture was downloaded, in milliseconds. */
  time: number
}

interface Request {
  faceId: string
  retry: number
}

const CAPACITY = 200
/**
 * The device stores each picture as a text. All these texts together may have this many characters. A browser lets the
 * whole app store about five million characters.
 */
const STORE_SIZE = 1_000_000
const MAX_RETRIES = 3
const TIMEOUT = 10000

/**
 * The address of a picture that a player has uploaded. `faceId` comes from that player, so it must be encoded. The time
 * makes the address new, so that no cache answers with an old picture.
 */
export const customFaceAddress = (faceId: string): string =>
  `${define.customFaceUrl || `${site.statics}/user/customface`}/${encodeURIComponent(faceId)}.png?v=${clock.now()}`

/** Fetches the pictures that players uploaded and keeps the newest on the device. */
export class AvatarCacheManager {
  /**
   * The download begins this many milliseconds after the first request, so that all pictures of a table are downloaded
   * together. `schedule` sets a random time, so that not all devices ask the server at the same moment.
   */
  private delay = 0
  private pictures = new Map<string, Picture>()
  /**
   * The ids of the pictures that have been asked for since the app started. Each picture is downloaded once per start,
   * even if an older copy is on the device.
   */
  private readonly requested = new Set<string>()
  private waiting: Request[] = []
  private isFetching = false
  private timerId = ''

  async init(): Promise<void> {
    mvc.on(BRIDGE_EVENT_PLATFORM_NETCHANGE, this.onNetwork, this)
    try {
      const stored = await TOVI.Service.instance().getLocalStorage<Record<string, Picture>>(STGKEY.AvatarCache, {})
      this.pictures = new Map([...Object.entries(stored), ...this.pictures])
    } catch (error) {
      logger.warn('头像缓存读取失败:', error)
    }
  }

  cached(faceId: string): boolean {
    return this.pictures.has(faceId)
  }

  getUrl(faceId: string): string | undefined {
    return this.pictures.get(faceId)?.url
  }

  /** Downloads the picture. `SetPlayerAvatar` is sent when the picture has arrived. */
  cache(faceId: string): void {
    if (!faceId || this.requested.has(faceId)) return
    this.requested.add(faceId)
    this.waiting.push({ faceId, retry: 0 })
    this.schedule()
  }

  private schedule(): void {
    if (this.waiting.length === 0) return
    this.delay ||= 500 + randomInt(1000)
    this.timerId ||= timer.setTimeout(() => this.fetch(), this, this.delay)
  }

  private onNetwork(network: unknown): void {
    if (network) this.fetch()
  }

  private async fetch(): Promise<void> {
    timer.clear(this.timerId)
    this.timerId = ''
    if (this.isFetching) return this.schedule()
    if (this.waiting.length === 0) return

    const batch = this.waiting
    this.waiting = []
    this.isFetching = true
    const results = await Promise.all(batch.map(({ faceId }) => this.load(faceId)))
    this.isFetching = false

    this.keepNewest()
    TOVI.Service.instance().setLocalStorage(STGKEY.AvatarCache, this.fittingStore())
    for (const { faceId } of batch.filter((_, index) => results[index])) mvc.send(EVT.SetPlayerAvatar, faceId)
    const failed = batch.filter((_, index) => !results[index])
    if (failed.length === 0) return this.fetch()
    for (const { faceId, retry } of failed) {
      if (retry < MAX_RETRIES) this.waiting.push({ faceId, retry: retry + 1 })
      else this.requested.delete(faceId)
    }
    this.schedule()
  }

  /** Downloads one picture, and gives whether that succeeded. */
  private async load(faceId: string): Promise<boolean> {
    try {
      const url = customFaceAddress(faceId)
      const outcome = await new Promise<HttpOutcome>((done) =>
        httpRequest({ method: 'GET', url, timeout: TIMEOUT }, done),
      )
      if (outcome.kind !== 'reply') throw outcome.kind === 'timeout' ? '网络请求超时' : '网络请求失败'
      if (outcome.status !== 200) throw `HTTP ${outcome.status}`
      const binary = Array.from(outcome.body, (byte) => String.fromCharCode(byte)).join('')
      // Some web servers send a page or a message with status 200 when a file doesn't exist.
      if (/^\s*[<{]/.test(binary)) throw '返回的不是图片'
      this.pictures.set(faceId, { url: `data:image/png;base64,${btoa(binary)}`, time: clock.now() })
      return true
    } catch (error) {
      logger.warn('头像加载失败:', faceId, error)
      return false
    }
  }

  /** The newest pictures that fit into `STORE_SIZE`, to be stored on the device. The others stay in memory only. */
  private fittingStore(): Record<string, Picture> {
    let room = STORE_SIZE
    const kept = [...this.pictures].filter(([, { url }]) => {
      if (url.length > room) return false
      room -= url.length
      return true
    })
    return Object.fromEntries(kept)
  }

  private keepNewest(): void {
    const newest = [...this.pictures].sort(([, a], [, b]) => b.time - a.time)
    this.pictures = new Map(newest.slice(0, CAPACITY))
  }
}

export const avatarCacheManager = new AvatarCacheManager()
