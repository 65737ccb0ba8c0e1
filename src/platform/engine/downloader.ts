import { clock, type TimerId } from '../base/clock'
import { files } from './files'
import { transfer } from './transfer'

export interface DownloadTask {
  readonly requestURL: string
  readonly storagePath: string
  readonly identifier: string
}

/** Milliseconds without data from the server after which a download fails. */
const SILENCE = 30000

/**
 * Downloads files into the writable folder. An unfinished file has ".tmp" after its name. If a download breaks off, the
 * next download of the same file continues it.
 */
export class Downloader {
  /**
   * Called when a piece of the file has arrived. `bytes` is the size of the piece, `received` the size of all pieces so
   * far.
   */
  onProgress: ((task: DownloadTask, bytes: number, received: number) => void) | null = null
  onSuccess: ((task: DownloadTask) => void) | null = null
  onError: ((task: DownloadTask, message: string, status: number) => void) | null = null

  /** Starts a download. Later either `onSuccess` or `onError` is called, once. */
  download(requestURL: string, storagePath: string, identifier = ''): DownloadTask {
    const task = { requestURL, storagePath, identifier }
    clock.setTimeout(() => this.run(task), 0)
    return task
  }

  private run(task: DownloadTask, isWhole = false): void {
    const partial = `${task.storagePath}.tmp`
    const resumed = isWhole ? 0 : files.size(partial)
    let watch: TimerId = 0
    let isAnswered = false
    const fail = (message: string, status: number) => {
      clock.clearTimeout(watch)
      this.onError?.(task, message, status)
    }
    const giveUp = (message: string) => {
      stop()
      fail(message, 0)
    }
    const listen = () => {
      clock.clearTimeout(watch)
      watch = clock.setTimeout(() => giveUp('timeout'), SILENCE)
    }
    listen()
    const stop = transfer(task.requestURL, resumed, {
      start: (from) => {
        isAnswered = true
        if (from === 0) files.remove(partial)
        // Creates the file before the first piece arrives, because an empty file has no pieces and would never be
        // created.
        if (!files.exists(partial) && !files.writeText(partial, '')) giveUp(`can't write ${partial}`)
      },
      piece: (bytes) => {
        listen()
        if (files.appendBytes(partial, bytes)) this.onProgress?.(task, bytes.length, files.size(partial))
        else giveUp(`can't write ${partial}`)
      },
      end: () => {
        clock.clearTimeout(watch)
        if (files.rename(partial, task.storagePath)) this.onSuccess?.(task)
        else fail(`can't write ${task.storagePath}`, 0)
      },
      fail: (message, status) => {
        // Some servers refuse to send the rest of a file, and the browser may report that like a lost line. Then the
        // whole file is asked for. The earlier part is kept until the server answers.
        if (resumed > 0 && !isAnswered) {
          clock.clearTimeout(watch)
          this.run(task, true)
        } else fail(message, status)
      },
    })
  }
}
