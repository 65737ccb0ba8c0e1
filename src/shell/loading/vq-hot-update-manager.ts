import { guarded } from '../../platform/base/errors'
import { assetsVersion } from '../../platform/engine/assets'
import { files } from '../../platform/engine/files'
import { stage } from '../../platform/engine/stage'
import { storage } from '../../platform/engine/storage'
import { VQHotUpdateInstanceEnum, VQHotUpdateName } from './vq-hot-update-defs'
import { SEARCH_PATHS, VQHotUpdateInstance, type VQHotUpdateOptions } from './vq-hot-update-instance'
import { vqLogger } from './vq-hot-update-logger'
import { moveIn, parseManifest } from './vq-hot-update-manifest'

/** The storage key for the version of the app's packaged data at the last start. */
const DATA_VERSION = 'VQHotUpdateDataVersion'
/** The storage key for the last update that restarted the app. */
const RESTARTED_FOR = 'VQHotUpdateRestartedFor'

const usualOptions: VQHotUpdateOptions = {
  downloadMaxConcurrentTask: 24,
  downloadProgressCallBackIntervalInMs: 16,
  downloadSpeedCalculationIntervalInMs: 1000,
}

const usualRoot = () => files.writablePath + VQHotUpdateName

/** Holds the updater of each bundle, and the folder for the updated files. */
class VQHotUpdateManager {
  private readonly updaters = new Map<string, VQHotUpdateInstance>()
  private url = ''
  private root = ''

  init({ packageUrl = '', storageDirPath = usualRoot(), enableLog = false }): void {
    this.url = packageUrl
    this.root = storageDirPath
    vqLogger.enable = enableLog
  }

  get enableLog(): boolean {
    return vqLogger.enable
  }
  get remoteRootUrl(): string {
    return this.url
  }
  get localRootDirPath(): string {
    return this.root || usualRoot()
  }

  /** Gives the updater of a bundle. The first call for a bundle creates the updater. */
  getInstance(name: string, options = usualOptions): VQHotUpdateInstance {
    const updater = this.updaters.get(name) ?? new VQHotUpdateInstance(name, options, this.url, this.localRootDirPath)
    this.updaters.set(name, updater)
    return updater
  }

  /**
   * Called when the app starts. If the last run has downloaded an update, moves the updated files to their final
   * folder. If the app's packaged data have changed since the last start, all updated files are deleted.
   */
  applyFinishedUpdate(): void {
    const name = VQHotUpdateInstanceEnum.BuildIn
    const folder = `${this.localRootDirPath}-temp/${name}`
    const manifest = `${name}.project.manifest`
    if (files.exists(`${folder}/${manifest}`)) moveIn(folder, this.localRootDirPath, manifest)
    if (storage.get(DATA_VERSION) !== assetsVersion()) {
      this.retireFiles()
      // If the device's files can't be read at this start, they are deleted at the next one.
      const keepVersion = () => storage.set(DATA_VERSION, assetsVersion())
      void files.saved().then((isSaved) => isSaved && guarded('data version', keepVersion))
    }
    try {
      const paths: unknown = JSON.parse(storage.get(SEARCH_PATHS) ?? '[]')
      if (Array.isArray(paths) && paths.length > 0) files.searchPaths = paths.map(String)
    } catch (error) {
      vqLogger.error('unreadable search paths', error)
    }
  }

  /**
   * Called when the packaged files of the app have changed. Deletes the updated files, because they may be older than
   * the packaged ones. Keeps the version of the last update, so that this update isn't downloaded again.
   */
  private retireFiles(): void {
    for (const path of files.list(this.localRootDirPath)) {
      const version = path.endsWith('.project.manifest') && parseManifest(files.readText(path))?.version
      if (version) files.writeText(path, JSON.stringify({ version, assets: {} }))
      else files.remove(path)
    }
  }

  /**
   * Whether the app may restart for an update. Only one restart is allowed for each version, because a browser may lose
   * the updated files at a restart. The app would then restart again and again.
   */
  async mayRestartFor(version: string): Promise<boolean> {
    if (storage.get(RESTARTED_FOR) === version || !(await files.saved())) return false
    storage.set(RESTARTED_FOR, version)
    return true
  }

  restartGame(): void {
    this.destroyAll()
    stage.restart()
  }

  /** Deletes all updates. From the next start on, the app uses the files that it came with. */
  clear(): void {
    this.destroyAll()
    storage.remove(SEARCH_PATHS)
    storage.remove(RESTARTED_FOR)
    files.removeDir(`${this.localRootDirPath}-temp`)
    files.removeDir(this.localRootDirPath)
  }

  private destroyAll(): void {
    for (const updater of this.updaters.values()) updater.destroy()
    this.updaters.clear()
  }
}

export const vqHotUpdateManager = new VQHotUpdateManager()
