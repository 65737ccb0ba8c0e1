import type { Emitter } from '../base/emitter'

/**
 * Plays a film, which a node shows by the visual `{ kind: 'video', decoder }`. Sends 'loaded', 'ready', 'completed',
 * 'error', 'buffer_start', 'buffer_update' and 'buffer_end'. Times are seconds.
 */
export interface VideoDecoder extends Emitter {
  readonly currentTime: number
  readonly duration: number
  readonly width: number
  readonly height: number
  readonly bufferPercentage: number
  /** 0 to 1. */
  volume: number

  /** A path below `assets/`, or a web address. */
  setURL(url: string): void
  prepare(): void
  /**
   * Starts or resumes the film at `currentTime`. The promise rejects if the host doesn't let a film start without a
   * touch.
   */
  play(): Promise<void>
  pause(): void
  seek(seconds: number): void
  /** Stops the film and unloads it. */
  stop(): void
}

let make: (() => VideoDecoder) | null = null

export function useVideoDecoders(next: (() => VideoDecoder) | null): void {
  make = next
}

/** Makes a decoder for one film. Null if the host can't play films. */
export const createVideoDecoder = (): VideoDecoder | null => make?.() ?? null
