import { Emitter } from '../base/emitter'
import { pictureUrl } from '../engine/assets'
import type { VideoDecoder } from '../engine/video'

const EVENTS = {
  loadedmetadata: 'loaded',
  // "loadeddata" comes only once, with the first picture. "canplay" can come several times.
  loadeddata: 'ready',
  ended: 'completed',
  error: 'error',
  progress: 'buffer_update',
}

/** Plays films with the browser's video element, which is transparent until the first picture has loaded. */
export class PageVideo extends Emitter implements VideoDecoder {
  readonly element = document.createElement('video')
  private url = ''

  constructor() {
    super()
    const { element } = this
    Object.assign(element, { playsInline: true, disablePictureInPicture: true, preload: 'auto', ariaHidden: 'true' })
    for (const [theirs, ours] of Object.entries(EVENTS)) element.addEventListener(theirs, () => this.emit(ours))
    const filled = () => this.emit('buffer_end')
    element.addEventListener('waiting', () => {
      this.emit('buffer_start')
      element.addEventListener('canplay', filled, { once: true })
    })
  }

  get currentTime(): number {
    return this.element.currentTime
  }
  get duration(): number {
    return this.element.duration || 0
  }
  get width(): number {
    return this.element.videoWidth
  }
  get height(): number {
    return this.element.videoHeight
  }
  get bufferPercentage(): number {
    const { buffered } = this.element
    return buffered.length > 0 && this.duration > 0 ? (buffered.end(buffered.length - 1) / this.duration) * 100 : 0
  }

  get volume(): number {
    return this.element.muted ? 0 : this.element.volume
  }
  set volume(value: number) {
    this.element.volume = Math.min(1, Math.max(0, value))
    // Mutes a film whose volume is 0, because browsers start only muted films before the player has touched the page.
    this.element.muted = value <= 0
  }

  setURL(url: string): void {
    this.url = url
  }

  prepare(): void {
    this.element.src = pictureUrl(this.url)
  }

  play(): Promise<void> {
    return this.element.play()
  }

  pause(): void {
    this.element.pause()
  }

  seek(seconds: number): void {
    this.element.currentTime = seconds
  }

  stop(): void {
    this.element.removeAttribute('src')
    this.element.load()
  }
}
