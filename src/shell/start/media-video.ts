import { logger } from '../../framework/core/logger'
import { mvc } from '../../net/core/mvc'
import { Component } from '../../platform/engine/component'
import type { Node } from '../../platform/engine/node'
import { STAGE_EVENT, stage } from '../../platform/engine/stage'
import { createVideoDecoder, type VideoDecoder } from '../../platform/engine/video'
import { UIEvents } from '../common/ui-events'

/**
 * The types of events that the functions in `videoPlayerEvent` get. The component's node sends events with the same
 * names in lower case.
 */
export const EventType = {
  PREPARING: 1,
  LOADED: 2,
  READY: 3,
  COMPLETED: 4,
  ERROR: 5,
  PLAYING: 6,
  PAUSED: 7,
  STOPPED: 8,
  BUFFER_START: 9,
  BUFFER_UPDATE: 10,
  BUFFER_END: 11,
} as const

/** A film that has come to its end counts as stopped. */
type State = 'error' | 'idle' | 'prepared' | 'playing' | 'paused' | 'stopped'

/** Seconds. A `seekTime` up to this is ignored, and the film plays from its beginning. */
const LEAST_SEEK = 0.1

/**
 * The film behind the loading screen. Until the film has a picture, and if it fails, a still landscape is seen instead.
 */
export class MediaVideo extends Component {
  source = ''
  loop = false
  muted = true
  preparesAtStart = true
  /** The node that shows the film. */
  render: Node | null = null
  readonly videoPlayerEvent: ((video: MediaVideo, type: number) => void)[] = []

  private decoder: VideoDecoder | null = null
  private state: State = 'idle'
  /**
   * The state that the film should have. If the film is still loading, it gets this state when the decoder is ready.
   */
  private target: State = 'idle'
  private seekTime = 0
  private pendingVolume: number | null = null
  private playsOnReturn = false

  override start(): void {
    mvc.on(UIEvents.START_VIDEO, this.startVideo, this)
    mvc.on(UIEvents.STOP_VIDEO, this.stopVideo, this)
    const decoder = createVideoDecoder()
    if (!decoder) return
    this.decoder = decoder
    decoder.on('ready', () => this.onReady(decoder), this)
    decoder.on('completed', () => this.onCompleted(decoder), this)
    decoder.on('error', this.onError, this)
    for (const type of ['LOADED', 'BUFFER_START', 'BUFFER_UPDATE', 'BUFFER_END'] as const)
      decoder.on(type.toLowerCase(), () => this.tell(type), this)
    this.setMuted(this.muted)
    decoder.setURL(this.source)
    if (this.preparesAtStart) this.prepare()
  }

  /** Begins to download the film. If `play` has already been called, the film starts as soon as it is ready. */
  prepare(): void {
    this.decoder?.prepare()
    this.tell('PREPARING')
  }

  override onEnable(): void {
    stage.on(STAGE_EVENT.hide, this.onHide, this)
    stage.on(STAGE_EVENT.show, this.onShow, this)
  }

  override onDisable(): void {
    stage.offAll(this)
    this.stop()
  }

  override onDestroy(): void {
    mvc.offAll(this)
    this.decoder?.offAll(this)
    this.decoder?.stop()
  }

  startVideo(): void {
    if (this.render) this.render.visible = this.state !== 'error'
    this.play()
  }

  stopVideo(): void {
    if (this.render) this.render.visible = false
    this.stop()
  }

  play(): void {
    if (this.state === 'stopped') this.playback?.seek(0)
    this.resume()
  }

  resume(): void {
    const decoder = this.wish('playing')
    if (!decoder) return
    if (this.pendingVolume !== null) decoder.volume = this.pendingVolume
    this.pendingVolume = null
    this.run(decoder)
  }

  pause(): void {
    if (this.halt('paused')) this.become('paused', 'PAUSED')
  }

  stop(): void {
    this.seekTime = 0
    const decoder = this.halt('stopped')
    if (!decoder) return
    decoder.seek(0)
    this.become('stopped', 'STOPPED')
  }

  isPlaying(): boolean {
    return this.state === 'playing'
  }

  setVolume(volume: number): void {
    if (this.playback) this.playback.volume = volume
    else this.pendingVolume = volume
  }

  setMuted(muted: boolean): void {
    this.muted = muted
    if (this.decoder) this.decoder.volume = muted ? 0 : (this.pendingVolume ?? 1)
  }

  isMuted(): boolean {
    return this.decoder ? this.decoder.volume === 0 : this.muted
  }

  /** Seconds. */
  get currentTime(): number {
    return this.playback?.currentTime ?? (this.decoder ? this.seekTime : 0)
  }
  set currentTime(seconds: number) {
    if (this.playback) this.playback.seek(seconds)
    else this.seekTime = seconds
  }

  get duration(): number {
    return this.playback?.duration ?? 0
  }
  get width(): number {
    return this.playback?.width ?? 0
  }
  get height(): number {
    return this.playback?.height ?? 0
  }
  get bufferPercentage(): number {
    return this.decoder?.bufferPercentage ?? 0
  }

  /** The decoder, or null while it can't play. */
  private get playback(): VideoDecoder | null {
    return this.state === 'idle' || this.state === 'error' ? null : this.decoder
  }

  /**
   * Sets the state that the film should have. Returns the decoder, so that the caller can bring the film into this
   * state. Returns null if the film is already in this state or can't play.
   */
  private wish(target: State): VideoDecoder | null {
    this.target = target
    return this.state === target ? null : this.playback
  }

  /** Like `wish`, but also pauses the decoder, because a film that is just starting must not play on. */
  private halt(target: State): VideoDecoder | null {
    if (this.state !== target || this.target === 'playing') this.playback?.pause()
    return this.wish(target)
  }

  private async run(decoder: VideoDecoder): Promise<void> {
    try {
      await decoder.play()
    } catch (error) {
      if (this.target === 'playing') logger.warn('[MediaVideo] 自动播放被拒绝', error)
      return
    }
    // Reports that the film is playing, unless it was stopped while it was starting.
    if (this.target === 'playing' && this.state !== 'playing') this.become('playing', 'PLAYING')
  }

  private onReady(decoder: VideoDecoder): void {
    this.state = 'prepared'
    if (this.seekTime > LEAST_SEEK) decoder.seek(this.seekTime)
    if (this.render) this.render.visual = { kind: 'video', decoder }
    this.tell('READY')
    if (this.target === 'playing') this.play()
  }

  private onCompleted(decoder: VideoDecoder): void {
    if (!this.loop) this.become('stopped', 'COMPLETED')
    else if (this.state === 'playing') {
      decoder.seek(0)
      this.run(decoder)
    }
  }

  private onError(): void {
    if (this.render) this.render.visible = false
    this.become('error', 'ERROR')
  }

  private onHide(): void {
    if (this.target !== 'playing') return
    this.playsOnReturn = true
    this.pause()
  }

  private onShow(): void {
    // If the hall has opened while the app was in the background, the film was stopped and isn't resumed.
    if (this.playsOnReturn && this.target === 'paused') this.resume()
    this.playsOnReturn = false
  }

  private become(state: State, type: keyof typeof EventType): void {
    this.state = this.target = state
    this.tell(type)
  }

  private tell(type: keyof typeof EventType): void {
    this.node.emit(type.toLowerCase(), this)
    for (const handler of this.videoPlayerEvent) handler(this, EventType[type])
  }
}
