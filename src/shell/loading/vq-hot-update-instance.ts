import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { Downloader, type DownloadTask } from '../../platform/engine/downloader'
import { files } from '../../platform/engine/files'
import { storage } from '../../platform/engine/storage'
import {
  ProjectManifestAssetUpdateState as AssetState,
  VQHotUpdateInstanceState as State,
  VQHotUpdateInstanceEnum,
} from './vq-hot-update-defs'
import { vqLogger } from './vq-hot-update-logger'
import { isNew, isWhole, moveIn, type ProjectManifest, parseManifest, parseRecord } from './vq-hot-update-manifest'
import { VQObserverSystem } from './vq-hot-update-observers'

export interface VQHotUpdateOptions {
  downloadMaxConcurrentTask: number
  downloadProgressCallBackIntervalInMs: number
  downloadSpeedCalculationIntervalInMs: number
}

/** The storage key for the folders in which the engine looks for files first. */
export const SEARCH_PATHS = 'VQHotUpdateSearchPaths'

const BUSY: State[] = [State.CheckUpdateInProgress, State.HotUpdateInProgress]

const noTraffic = { total: 0, done: 0, files: 0, speed: 0, secondsLeft: -1 }

/**
 * Brings one bundle of files to the version that the server publishes. Downloaded files are kept in a folder of their
 * own until all of them are there, even if the app is restarted in between.
 */
export class VQHotUpdateInstance extends VQObserverSystem {
  downloadSucFiles: DownloadTask[] = []
  downloadFailedFiles: DownloadTask[] = []

  private current = State.Idle
  private traffic = { ...noTraffic }
  private readonly downloader = new Downloader()
  private queue: DownloadTask[] = []
  private running = 0
  private isDestroyed = false

  private local: ProjectManifest | null = null
  /** The manifest of the files that are being downloaded. A copy of it is on disk, as the partial manifest. */
  private remote: ProjectManifest | null = null
  publishedVersion = ''
  /** Whether files couldn't be downloaded because the server has published another version since the download began. */
  private isOutdated = false

  private speedSample: { at: number; done: number } | null = null
  private announcedAt = 0

  private readonly folder: string
  private readonly manifestName: string
  private readonly partialPath: string

  constructor(
    readonly name: string,
    private readonly options: VQHotUpdateOptions,
    private readonly remoteRootUrl: string,
    private readonly rootPath: string,
  ) {
    super()
    this.folder = `${rootPath}-temp/${name}`
    this.manifestName = `${name}.project.manifest`
    this.partialPath = `${this.folder}/${this.manifestName}.vq`
    this.downloader.onProgress = (_task, bytes) => this.onBytes(bytes)
    this.downloader.onSuccess = (task) => this.onFile(task)
    this.downloader.onError = (task, message, status) => {
      vqLogger.warn('download failed', task.requestURL, message)
      this.onFailure(task, status > 0)
    }
  }

  get state(): State {
    return this.current
  }
  get totalBytes(): number {
    return this.traffic.total
  }
  get downloadedBytes(): number {
    // If the server has sent some bytes twice, `done` can be higher than `total`.
    return Math.min(this.traffic.done, this.traffic.total)
  }
  get totalFiles(): number {
    return this.traffic.files
  }
  /** Bytes per second. */
  get downloadSpeedInSecond(): number {
    return this.traffic.speed
  }
  /** Seconds, or -1 if unknown. */
  get downloadRemainTimeInSecond(): number {
    return this.traffic.secondsLeft
  }

  private get isBusy(): boolean {
    return BUSY.includes(this.current)
  }

  checkUpdate(): void {
    if (this.isBusy) return
    this.resetTraffic()
    this.announce(State.CheckUpdateInProgress)
    this.check().then((state) => {
      if (this.isDestroyed) return
      if (state === State.CheckUpdateSucAlreadyUpToDate) this.local = null
      this.announce(state)
    })
  }

  private async check(): Promise<State> {
    this.local = this.findLocalManifest()
    if (!this.local) return State.CheckUpdateFailedParseLocalProjectManifestError

    const versionPath = `${this.folder}/${this.name}.version.manifest`
    const isLoaded = await this.loadManifest(`${this.name}.version.manifest`, versionPath)
    const published = isLoaded ? parseRecord(files.readText(versionPath)) : null
    files.remove(versionPath)
    if (!published) return State.CheckUpdateFailedParseRemoteVersionManifestError
    this.publishedVersion = String(published.version ?? '')
    if (this.publishedVersion === this.local.version) return State.CheckUpdateSucAlreadyUpToDate

    if (files.exists(this.partialPath)) {
      this.recount()
      if (this.downloadFailedFiles.length > 0) return State.CheckUpdateSucNewVersionFound
    }
    if (!(await this.loadManifest(this.manifestName, this.partialPath)))
      return State.CheckUpdateFailedDownloadRemoteProjectManifestError
    const remote = parseManifest(files.readText(this.partialPath))
    if (!remote) return State.CheckUpdateFailedParseRemoteProjectManifestError
    const fresh = Object.entries(remote.assets).filter(([key, asset]) => isNew(asset, this.local, key))
    if (fresh.length === 0) return State.CheckUpdateSucAlreadyUpToDate
    for (const [, asset] of fresh) asset.state = AssetState.Idle
    files.writeText(this.partialPath, JSON.stringify(remote))
    this.recount()
    return State.CheckUpdateSucNewVersionFound
  }

  /**
   * The manifest of the last update. If there was no update, the manifest that came with the app, or an empty one if
   * the app came without. Null if the manifest is damaged.
   */
  private findLocalManifest(): ProjectManifest | null {
    const { manifestName: name } = this
    const places = [`${this.rootPath}/${name}`, `@assets/${name}`, name, `data/${name}`]
    const found = places.find((path) => files.size(path) > 0)
    return found === undefined ? { version: '', assets: {} } : parseManifest(files.readText(found))
  }

  /**
   * Downloads a manifest. First deletes what an unfinished download has left, because that may belong to another
   * version.
   */
  private loadManifest(name: string, path: string): Promise<boolean> {
    files.remove(path)
    files.remove(`${path}.tmp`)
    return new Promise((done) => {
      const downloader = new Downloader()
      downloader.onSuccess = () => done(!this.isDestroyed)
      downloader.onError = () => done(false)
      downloader.download(`${this.remoteRootUrl}/${name}`, path)
    })
  }

  /** Reads the partial manifest from disk, and counts its new files and how much of them was downloaded. */
  private recount(): void {
    this.resetTraffic()
    this.remote = parseManifest(files.readText(this.partialPath))
    if (!this.remote) vqLogger.warn('unreadable partial manifest', this.partialPath)
    for (const [key, asset] of Object.entries(this.remote?.assets ?? {})) {
      if (asset.state === undefined || !isNew(asset, this.local, key)) continue
      const storagePath = `${this.folder}/${key}`
      const task = { identifier: key, requestURL: `${this.remoteRootUrl}/${key}`, storagePath }
      const isThere = asset.state === AssetState.Suc && files.size(storagePath) === asset.size
      this.traffic.files++
      this.traffic.total += asset.size
      this.traffic.done += isThere ? asset.size : files.size(`${storagePath}.tmp`)
      ;(isThere ? this.downloadSucFiles : this.downloadFailedFiles).push(task)
    }
  }

  /** Downloads the files that the last check has found. */
  hotUpdate(): void {
    if (this.isBusy) return
    this.announce(State.HotUpdateInProgress)
    this.recount()
    this.queue = this.downloadFailedFiles
    this.downloadFailedFiles = []
    this.isOutdated = false
    this.speedSample = null
    this.announcedAt = clock.now()
    this.startTasks()
  }

  private startTasks(): void {
    while (this.queue.length > 0 && this.running < this.options.downloadMaxConcurrentTask) {
      const { requestURL, storagePath, identifier } = this.queue.shift()!
      this.running++
      this.downloader.download(requestURL, storagePath, identifier)
    }
    if (this.running === 0) this.finish()
  }

  private onBytes(bytes: number): void {
    const now = clock.now()
    const { options, traffic, speedSample: last } = this
    traffic.done += bytes
    if (!last || now - last.at >= options.downloadSpeedCalculationIntervalInMs) {
      this.speedSample = { at: now, done: traffic.done }
      if (last) {
        traffic.speed = ((traffic.done - last.done) * 1000) / (now - last.at)
        traffic.secondsLeft = traffic.speed > 0 ? Math.round((traffic.total - traffic.done) / traffic.speed) : -1
      }
    }
    if (now - this.announcedAt < options.downloadProgressCallBackIntervalInMs) return
    this.announcedAt = now
    this.announce(State.HotUpdateInProgress)
  }

  private onFile(task: DownloadTask): void {
    const asset = this.remote?.assets[task.identifier]
    if (!asset || !isWhole(task.storagePath, asset)) {
      vqLogger.warn('file differs from its manifest', task.identifier)
      files.remove(task.storagePath)
      this.onFailure(task, true)
      return
    }
    asset.state = AssetState.Suc
    files.writeText(this.partialPath, JSON.stringify(this.remote))
    this.onTaskEnd(this.downloadSucFiles, task)
  }

  private onFailure(task: DownloadTask, isAnswered: boolean): void {
    this.isOutdated ||= isAnswered && this.remote?.version !== this.publishedVersion
    this.onTaskEnd(this.downloadFailedFiles, task)
  }

  private onTaskEnd(list: DownloadTask[], task: DownloadTask): void {
    list.push(task)
    this.announce(State.HotUpdateInProgress)
    this.running--
    if (!this.isDestroyed) this.startTasks()
  }

  private finish(): void {
    this.traffic.speed = 0
    this.traffic.secondsLeft = -1
    const isComplete = this.downloadSucFiles.length === this.traffic.files && this.switchOver()
    // If the server has published another version meanwhile, deletes the unfinished update, because its missing files
    // can't be downloaded any more. The next try begins with the new version.
    if (!isComplete && this.isOutdated) files.removeDir(this.folder)
    this.announce(isComplete ? State.HotUpdateSuc : State.HotUpdateFailed)
  }

  private switchOver(): boolean {
    const root = `${this.rootPath}/`
    const searchPaths = [root, ...files.searchPaths.filter((path) => path !== root)]
    if (!files.rename(this.partialPath, `${this.folder}/${this.manifestName}`)) return false
    if (this.name !== VQHotUpdateInstanceEnum.BuildIn) {
      if (!moveIn(this.folder, this.rootPath, this.manifestName)) return false
      files.searchPaths = searchPaths
    }
    guarded('search paths', () => storage.set(SEARCH_PATHS, JSON.stringify(searchPaths)))
    return true
  }

  /** Running downloads continue, but the observers aren't told of them any more. */
  destroy(): void {
    this.isDestroyed = true
    this.downloader.onProgress = this.downloader.onSuccess = this.downloader.onError = null
    this.unregisterAll()
    this.local = this.remote = null
    this.current = State.Idle
    this.queue = []
    this.resetTraffic()
  }

  clearDownloadCache(): void {
    if (!this.isBusy) files.removeDir(this.folder)
  }

  private resetTraffic(): void {
    this.traffic = { ...noTraffic }
    this.downloadSucFiles = []
    this.downloadFailedFiles = []
  }

  private announce(state: State): void {
    this.current = state
    vqLogger.debug(this.name, state)
    this.notify(this)
  }
}
