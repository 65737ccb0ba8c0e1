import { clock, type TimerId } from '../base/clock'
import { files } from './files'
import { transfer } from './transfer'

export interface DownloadTask {
  readonly requestURL: string
  readonly storagePath: string
  readonly identifier: string
}

/** A server that sends nothing for so long counts as lost. */
const SILENCE = 30000

/**
 * Loads files into the writable folder. While a file is on its way it stands under its path + ".tmp"; a
 * download that broke off goes on there the next time.
 */
export class Downloader {
  /** `bytes` came since the last report; `received` of the file's bytes are there now. */
  onProgress: ((task: DownloadTask, bytes: number, received: number) => void) | null = null
  onSuccess: ((task: DownloadTask) => void) | null = null
  onError: ((task: DownloadTask, message: string, status: number) => void) | null = null

  /** Ends in one report, never inside the call. */
  download(requestURL: string, storagePath: string, identifier = ''): DownloadTask {
    const task = { requestURL, storagePath, identifier }
    clock.setTimeout(() => this.run(task), 0)
    return task
  }

  private run(task: DownloadTask): void {
    const partial = `${task.storagePath}.tmp`
    const resumed = files.size(partial)
    let watch: TimerId = 0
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
        if (from !== resumed) files.remove(partial)
        // An empty file is a file too.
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
        // The server has no rest to send: what we hold is no part of its file.
        if (status === 416 && resumed > 0) {
          clock.clearTimeout(watch)
          files.remove(partial)
          this.run(task)
        } else fail(message, status)
      },
    })
  }
}
