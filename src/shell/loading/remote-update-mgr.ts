import { Severity } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { ResLoader } from '../../framework/core/res-loader'
import { clock, type TimerId } from '../../platform/base/clock'
import { ASSETS_EVENT, type AssetsEvent, AssetsManager, type Manifest } from '../../platform/engine/assets-manager'
import { files } from '../../platform/engine/files'
import { bodyText, httpRequest } from '../../platform/io/http'
import { AppConfigMgr } from '../common/app-config-mgr'
import { Utils } from '../common/utils'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'

export interface RemoteUpdateCallbacks {
  onStart?(event: { manifest: string; totalBytes: number; message: string }): void
  onProgress?(event: { progress: number; totalBytes: number; downloadedBytes: number; message: string }): void
  onError?(event: { code: number; message: string; assetId?: string }): void
  /** Called once at the end of each check, also if the check or the download has failed. */
  onFinished?(event: { updated: boolean; message: string }): void
}

const report = (code: CrashErrorCode, message: string, level?: Severity) =>
  reportFault(CrashDef.xvRemoteFetchFail, code, message, level)

const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** Keeps a folder with the operator's content (items, prices, settings) at the version that the server publishes. */
export class RemoteUpdateMgr {
  private readonly manifestPath: string
  /** The path of the file with the `AppContentUrl` that was last applied to the manifest. */
  private readonly followedPath: string
  private manager: AssetsManager | null = null
  private callbacks: RemoteUpdateCallbacks = {}
  private failedAsset = ''
  private timeoutMs = 6000
  private watch: TimerId = 0

  /**
   * `manifestName` names the manifest among the packaged resources. `storagePath` is the folder that is kept up to
   * date.
   */
  constructor(
    private readonly manifestName: string,
    private readonly storagePath: string,
  ) {
    this.manifestPath = `${storagePath.replaceAll('\\', '/').replace(/\/$/, '')}/project.manifest`
    this.followedPath = `${this.manifestPath}.followed`
  }

  /**
   * Sets after how many milliseconds without an answer from the server a check fails. With 0, the check waits for ever.
   */
  setTimeoutMs(ms: number): void {
    this.timeoutMs = Math.max(0, Math.trunc(ms))
  }

  setCallbacks(callbacks: RemoteUpdateCallbacks = {}): void {
    this.callbacks = callbacks
  }

  async checkUpdate(): Promise<void> {
    try {
      await this.prepareManifest()
      this.manager ??= await this.createManager()
      this.startWatch()
      this.manager.checkUpdate()
    } catch (error) {
      report(CrashErrorCode.RemoteUpdateCheckUpdateFail, textOf(error))
      this.finish(false, textOf(error))
    }
  }

  private async createManager(): Promise<AssetsManager> {
    const path = files.exists(this.manifestPath) ? this.manifestPath : await this.packagedPath()
    const manager = new AssetsManager(path, this.storagePath)
    manager.compareVersions = Utils.compareVersion
    manager.onEvent = (event) => this.onEvent(event)
    return manager
  }

  private async packagedPath(): Promise<string> {
    try {
      return (await ResLoader.instance.load(this.manifestName, 'raw')).path
    } catch (error) {
      report(CrashErrorCode.RemoteUpdateInitAssetsManagerFail, textOf(error))
      throw error
    }
  }

  /**
   * Prepares the manifest on the device, which lists the files of the operator's content and their web address. A small
   * document on the server names this address, and the app's settings can name another place for the document. A change
   * in the settings is applied only once, because the server may name a newer address later.
   */
  private async prepareManifest(): Promise<void> {
    if (!files.exists(this.manifestPath) && !(await this.unpackManifest())) return
    const local = this.readLocal()
    if (!local) return
    const { AppContentUrl: url } = AppConfigMgr.instance.getAppConfig()
    if (url && url !== files.readText(this.followedPath)) {
      const isThere = url === local.remoteVersionUrl
      if (await this.follow(local, isThere ? local : movedTo(url, local)))
        return void files.writeText(this.followedPath, url)
      if (isThere) return
    }
    // If the settings name no new address, or if the new address doesn't answer, reads the small document at the old
    // address.
    if (local.remoteVersionUrl) await this.follow(local, local)
  }

  /**
   * Makes the next check take the content's address from the app's settings again. The content on the device stays
   * until newer content has been downloaded.
   */
  forgetPlace(): void {
    files.remove(this.followedPath)
  }

  /**
   * Downloads the small document at `next.remoteVersionUrl`, which names the content's web address. Saves `next` with
   * this address as the manifest. Returns false if that fails.
   */
  private async follow(local: Manifest, next: Manifest): Promise<boolean> {
    try {
      const { remoteManifestUrl }: Partial<Manifest> = JSON.parse(await this.requestText(next.remoteVersionUrl ?? ''))
      const manifest = { ...next, remoteManifestUrl: remoteManifestUrl || next.remoteManifestUrl }
      if (next === local && manifest.remoteManifestUrl === local.remoteManifestUrl) return true
      if (files.writeText(this.manifestPath, JSON.stringify(manifest))) return true
      const message = `[RemoteUpdate] Failed to write updated manifest to ${this.manifestPath}`
      report(CrashErrorCode.RemoteUpdateWriteUpdatedManifestFail, message, Severity.Warning)
    } catch (error) {
      report(CrashErrorCode.RemoteUpdatePrepareManifestException, textOf(error))
    }
    return false
  }

  private async unpackManifest(): Promise<boolean> {
    const packaged = await this.readPackaged()
    if (!packaged) return false
    const { AppContentUrl: url } = AppConfigMgr.instance.getAppConfig()
    if (files.writeText(this.manifestPath, JSON.stringify(url ? movedTo(url, packaged) : packaged))) return true
    const message = `[RemoteUpdate] Failed to write manifest to ${this.manifestPath}`
    report(CrashErrorCode.RemoteUpdateWriteManifestFail, message, Severity.Warning)
    return false
  }

  private async readPackaged(): Promise<Manifest | null> {
    let step = CrashErrorCode.RemoteUpdateLoadBuiltinManifestFail
    try {
      const { path } = await ResLoader.instance.load(this.manifestName, 'raw')
      step = CrashErrorCode.RemoteUpdateReadJsonFileFail
      return JSON.parse(files.readText(path) ?? '')
    } catch (error) {
      report(step, textOf(error))
      return null
    }
  }

  private readLocal(): Manifest | null {
    try {
      return JSON.parse(files.readText(this.manifestPath) ?? '')
    } catch (error) {
      report(CrashErrorCode.RemoteUpdateReadJsonError, textOf(error))
      return null
    }
  }

  private requestText(url: string): Promise<string> {
    return new Promise((resolve, reject) =>
      httpRequest({ method: 'GET', url, timeout: this.timeoutMs || 2 ** 31 - 1 }, (outcome) => {
        if (outcome.kind !== 'reply') reject(new Error(`Network request ${outcome.kind}`))
        else if (outcome.status >= 200 && outcome.status < 300) resolve(bodyText(outcome.body))
        else reject(new Error(`Request failed, status: ${outcome.status}`))
      }),
    )
  }

  private startWatch(): void {
    clock.clearTimeout(this.watch)
    if (this.timeoutMs > 0) this.watch = clock.setTimeout(() => this.finish(false, 'timeout'), this.timeoutMs)
  }

  private onEvent(event: AssetsEvent): void {
    clock.clearTimeout(this.watch)
    const { code, message, assetId } = event
    const { totalBytes = 0, downloadedBytes = 0 } = this.manager ?? {}
    switch (code) {
      case ASSETS_EVENT.NEW_VERSION_FOUND:
        this.callbacks.onStart?.({ manifest: this.manifestName, totalBytes, message })
        this.manager?.update()
        break
      case ASSETS_EVENT.UPDATE_PROGRESSION: {
        const progress = totalBytes > 0 ? downloadedBytes / totalBytes : 0
        this.callbacks.onProgress?.({ progress, totalBytes, downloadedBytes, message })
        break
      }
      case ASSETS_EVENT.ASSET_UPDATED:
        logger.info('[RemoteUpdate] 文件已更新: ', assetId)
        break
      case ASSETS_EVENT.ERROR_UPDATING:
        this.failedAsset = assetId
        break
      case ASSETS_EVENT.UPDATE_FAILED:
      case ASSETS_EVENT.ERROR_DECOMPRESS:
        this.fail(event)
        break
      default:
        this.finish(code === ASSETS_EVENT.UPDATE_FINISHED, message)
    }
  }

  private fail({ code, message: reason }: AssetsEvent): void {
    const message = reason || 'Hot update failed.'
    const text = `[RemoteUpdate] Hot update failed. code=${code}, message=${message}`
    report(CrashErrorCode.RemoteUpdateHandleError, text, Severity.Warning)
    this.callbacks.onError?.({ code, message, assetId: this.failedAsset || undefined })
    this.failedAsset = ''
    this.finish(false, message)
  }

  private finish(updated: boolean, message: string): void {
    clock.clearTimeout(this.watch)
    if (this.manager) this.manager.onEvent = null
    this.manager = null
    this.callbacks.onFinished?.({ updated, message })
  }
}

/**
 * A copy of `manifest` for content at another web address. `url` is the address of the small document there. The copy
 * has version 0, so that any content at the new address counts as newer.
 */
const movedTo = (url: string, manifest: Manifest): Manifest => ({
  ...manifest,
  version: '0',
  remoteVersionUrl: url,
  remoteManifestUrl: url.replace(/[^/]*$/, 'project.manifest'),
})
