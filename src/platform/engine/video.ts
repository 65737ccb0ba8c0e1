import { Emitter } from '../base/emitter'

/**
 * A decoder that hands out a video's pictures. A page has none, so this one takes every wish and never
 * gets ready: who waits for "ready" shows what stands behind the video.
 */
export class VideoDecoder extends Emitter {
  readonly currentTime = 0
  readonly duration = 0
  readonly width = 0
  readonly height = 0
  readonly bufferPercentage = 0
  /** -1 while there is no picture. */
  readonly pixelFormat = -1
  readonly planes: readonly Uint8Array[] = []
  volume = 1

  setURL(_url: string, _cache: boolean): void {}
  prepare(): void {}
  play(): void {}
  pause(): void {}
  resume(): void {}
  stop(): void {}
  seek(_seconds: number): void {}
}
