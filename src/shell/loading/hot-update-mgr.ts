/*
 * Checks and updates bundles through their updaters, and keeps a record of each bundle's latest
 * state for screens that ask later. `checkBundle` and `updateBundle` both wait in
 * `waitForUpdater`, which turns the updater's notifications into one promise, and then translate
 * the answer into a record. Two sets of names stop the same operation from running twice for one
 * bundle. The answer goes to the caller and the record stays here, and the two can differ: after a
 * timeout the answer has `success: true`, while the record says that the check or update failed.
 */
import { Severity } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { clock, type TimerId } from '../../platform/base/clock'
import { files } from '../../platform/engine/files'
import { AppConfigMgr } from '../common/app-config-mgr'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'
import { isFailure, VQHotUpdateInstanceState as State, VQHotUpdateName } from './vq-hot-update-defs'
import { vqHotUpdateManager } from './vq-hot-update-manager'

export enum BundleUpdateState {
  Unchecked = 'Unchecked',
  Checking = 'Checking',
  UpToDate = 'UpToDate',
  HasUpdate = 'HasUpdate',
  Updating = 'Updating',
  Updated = 'Updated',
  CheckFailed = 'CheckFailed',
  UpdateFailed = 'UpdateFailed',
}

export interface UpdateProgress {
  totalBytes: number
  downloadedBytes: number
  /** From 0 to 1. */
  progress: number
}

/**
 * A record is replaced as a whole at each change of state, so an optional field that the new state
 * doesn't supply is gone.
 */
export interface BundleInfo {
  name: string
  state: BundleUpdateState
  hasUpdate: boolean
  /** Both times are milliseconds of `clock.now()`. */
  lastCheckTime?: number
  lastUpdateTime?: number
  progress?: UpdateProgress
}

export interface UpdateAnswer {
  /**
   * False if the updater couldn't run, or if this bundle is already being checked or updated. True even after a failed
   * update, because the app can go on with its present files.
   */
  success: boolean
  /**
   * True only if the updater reached `HotUpdateSuc` during the wait.
   */
  updated: boolean
  /** The state of the updater, or "Timeout", "Checking", "Updating", "CheckFailed", "UpdateFailed". */
  state: string
}

export interface CheckOptions {
  /**
   * The longest silence to wait through, not the longest total time. It is 10000 if left out.
   */
  timeoutMs?: number
  /** Whether an update is downloaded as soon as the check finds it. */
  autoUpdate?: boolean
}

type OnProgress = (progress: UpdateProgress) => void

/** Milliseconds for which `hasBundleUpdate` relies on the last check for updates. */
const CACHE_EXPIRE_TIME = 300000

/**
 * Updater states that settle a check. Any other result, "Timeout" included, is kept as
 * `CheckFailed`.
 */
const OUTCOMES: Record<string, BundleUpdateState> = {
  [State.CheckUpdateSucAlreadyUpToDate]: BundleUpdateState.UpToDate,
  [State.CheckUpdateSucNewVersionFound]: BundleUpdateState.HasUpdate,
  [State.HotUpdateSuc]: BundleUpdateState.Updated,
}

/** Checks bundles for updates, downloads the updates and remembers the results. */
export class HotUpdateMgr {
  private static _instance: HotUpdateMgr | undefined

  static get instance(): HotUpdateMgr {
    HotUpdateMgr._instance ??= new HotUpdateMgr()
    return HotUpdateMgr._instance
  }

  private readonly bundles = new Map<string, BundleInfo>()
  /**
   * Names with a check or an update in progress. They are separate from the records, so clearing
   * the cache doesn't allow a second run.
   */
  private readonly checking = new Set<string>()
  private readonly updating = new Set<string>()

  /**
   * With `autoUpdate` the wait goes on through the download, and the record shows `Updating` as
   * soon as progress is reported. Errors are reported and turned into an answer, so the promise
   * doesn't reject for them.
   */
  async checkBundle(name: string, options: CheckOptions = {}, onProgress?: OnProgress): Promise<UpdateAnswer> {
    const { timeoutMs = 10000, autoUpdate = false } = options
    // This stands before the `try`, so that a refused call doesn't reach `finally` and remove the
    // name that belongs to the running check.
    if (this.checking.has(name)) return refused(name, 'Checking')
    this.checking.add(name)
    this.keep(name, BundleUpdateState.Checking, { lastCheckTime: clock.now() })
    try {
      const answer = await waitForUpdater(name, timeoutMs, !autoUpdate, (progress) => {
        // A plain check can also meet a download that is already running. Its progress is passed
        // on to the caller, but the record stays at `Checking`.
        if (autoUpdate) this.keepProgress(name, progress)
        onProgress?.(progress)
      })
      this.keepOutcome(name, OUTCOMES[answer.state] ?? BundleUpdateState.CheckFailed)
      return answer
    } catch (error) {
      const message = `[HotUpdateMgr] Check bundle ${name} failed: ${(error as Error).message}`
      reportFault(CrashDef.xvRemoteFetchFail, CrashErrorCode.BundleCheckFail, message, Severity.Info)
      this.keepOutcome(name, BundleUpdateState.CheckFailed)
      return { success: false, updated: false, state: 'CheckFailed' }
    } finally {
      this.checking.delete(name)
    }
  }

  /**
   * Runs all checks at the same time. The names should differ: a repeated name is refused while
   * its first check runs, and the refusal would replace the real answer in the map.
   */
  async checkBundles(names: string[], options?: CheckOptions): Promise<Map<string, UpdateAnswer>> {
    const check = async (name: string) => [name, await this.checkBundle(name, options)] as const
    return new Map(await Promise.all(names.map(check)))
  }

  /** Whether any of the bundles has an update. */
  async preCheckBundles(names: string[]): Promise<boolean> {
    const answers = await this.checkBundles(names)
    // A bundle whose check was refused, failed or timed out counts as having no update.
    return [...answers.values()].some(({ state }) => state === State.CheckUpdateSucNewVersionFound)
  }

  /**
   * Downloads at once if the updater has already found a new version, and otherwise lets it check
   * first.
   */
  async updateBundle(name: string, timeoutMs = 30000, onProgress?: OnProgress): Promise<UpdateAnswer> {
    if (this.updating.has(name)) return refused(name, 'Updating')
    this.updating.add(name)
    // There is no progress in the record until the updater reports some, so readers must allow for
    // `undefined`.
    this.keepProgress(name)
    try {
      const answer = await waitForUpdater(name, timeoutMs, false, (progress) => {
        this.keepProgress(name, progress)
        onProgress?.(progress)
      })
      // A timeout is kept as `UpdateFailed` too, although the updater may still be downloading.
      this.keepOutcome(name, answer.updated ? BundleUpdateState.Updated : BundleUpdateState.UpdateFailed)
      return answer
    } catch (error) {
      logger.error('[HotUpdateMgr] 更新失败: ', name, error)
      this.keepOutcome(name, BundleUpdateState.UpdateFailed)
      return { success: false, updated: false, state: 'UpdateFailed' }
    } finally {
      this.updating.delete(name)
    }
  }

  recheckBundle(name: string, options?: CheckOptions): Promise<UpdateAnswer> {
    this.clearBundleCache(name)
    return this.checkBundle(name, options)
  }

  /**
   * True means that the updater ran, not that anything was installed. A failed download or a
   * timeout gives true as well.
   */
  async updateResBundle(name: string): Promise<boolean> {
    return (await this.checkBundle(name, { autoUpdate: true })).success
  }

  /**
   * Whether the last check found an update. Doesn't ask the server. A check that is older than `CACHE_EXPIRE_TIME`
   * doesn't count.
   */
  hasBundleUpdate(name: string): boolean {
    const info = this.bundles.get(name)
    // An updated bundle must be ruled out first, because its record also has `hasUpdate` set.
    if (!info || info.state === BundleUpdateState.Updated) return false
    // A record in the state `Updating` has no check time, so it doesn't expire.
    if (info.lastCheckTime && clock.now() - info.lastCheckTime > CACHE_EXPIRE_TIME) return false
    // An update that was found but not yet downloaded is known by its state, because `hasUpdate`
    // is false in that record.
    return info.hasUpdate || info.state === BundleUpdateState.HasUpdate
  }
  getBundlesNeedUpdate(): string[] {
    return [...this.bundles.keys()].filter((name) => this.hasBundleUpdate(name))
  }

  getBundleInfo(name: string): BundleInfo | undefined {
    return this.bundles.get(name)
  }
  /**
   * The map is a copy, but the records in it are the manager's own objects.
   */
  getAllBundleInfo(): Map<string, BundleInfo> {
    return new Map(this.bundles)
  }
  getBundleProgress(name: string): UpdateProgress | undefined {
    return this.bundles.get(name)?.progress
  }
  /**
   * Covers `updateBundle` only. A download that `checkBundle` started with `autoUpdate` isn't
   * counted, though its record says `Updating`.
   */
  isBundleUpdating(name: string): boolean {
    return this.updating.has(name)
  }
  /**
   * A check or update in progress writes a new record when it reports or ends.
   */
  clearBundleCache(name: string): void {
    this.bundles.delete(name)
  }
  clearAllCache(): void {
    this.bundles.clear()
  }

  private keep(name: string, state: BundleUpdateState, more: Partial<BundleInfo>): void {
    this.bundles.set(name, { name, state, hasUpdate: false, ...more })
  }

  private keepProgress(name: string, progress?: UpdateProgress): void {
    this.keep(name, BundleUpdateState.Updating, { hasUpdate: true, lastUpdateTime: clock.now(), progress })
  }

  private keepOutcome(name: string, state: BundleUpdateState): void {
    // The check time is set again with the result, so the period of validity starts at the end of
    // a check and not at its beginning.
    const now = clock.now()
    const isUpdated = state === BundleUpdateState.Updated
    this.keep(name, state, { hasUpdate: isUpdated, lastCheckTime: now, ...(isUpdated && { lastUpdateTime: now }) })
  }
}

/**
 * Leaves the record alone, because it belongs to the operation that is already running.
 */
function refused(name: string, state: string): UpdateAnswer {
  logger.warn(`[HotUpdateMgr] ${name} ${state}`)
  return { success: false, updated: false, state }
}

function initUpdaters(): void {
  // Each wait calls this function, so it does nothing once the manager has its address.
  if (vqHotUpdateManager.remoteRootUrl) return
  vqHotUpdateManager.init({
    packageUrl: AppConfigMgr.instance.getHotUpdateUrl(),
    storageDirPath: files.writablePath + VQHotUpdateName,
    enableLog: true,
  })
}

/**
 * Waits for the updater of a bundle and gives its result. Starts a check only if the updater hasn't begun or has
 * failed. If the updater makes no progress for `timeoutMs`, the result is "Timeout", and the updater continues in the
 * background.
 */
function waitForUpdater(name: string, timeoutMs: number, onlyCheck: boolean, onProgress: OnProgress) {
  // An error thrown while this function sets things up rejects the promise, and the callers'
  // `catch` turns it into a failed answer.
  return new Promise<UpdateAnswer>((resolve) => {
    initUpdaters()
    const updater = vqHotUpdateManager.getInstance(name)
    let timer: TimerId = 0
    const finish = (state: string) => {
      clock.clearTimeout(timer)
      // After a timeout the updater carries on. Without this step its later states would still
      // reach the caller's `onProgress`.
      updater.unregister(observer)
      resolve({ success: true, updated: state === State.HotUpdateSuc, state })
    }
    const restartTimer = () => {
      clock.clearTimeout(timer)
      timer = clock.setTimeout(() => finish('Timeout'), timeoutMs)
    }
    const onState = () => {
      const { state, totalBytes, downloadedBytes } = updater
      // Doesn't restart the timer, so a check as a whole must finish within `timeoutMs`. Only a
      // download can extend the wait.
      if (state === State.CheckUpdateInProgress) return
      if (state === State.HotUpdateInProgress) {
        restartTimer()
        // The total may be 0, and the progress is then 0 instead of the result of a division by
        // zero.
        onProgress({ totalBytes, downloadedBytes, progress: totalBytes > 0 ? downloadedBytes / totalBytes : 0 })
      } else if (state === State.CheckUpdateSucNewVersionFound && !onlyCheck) updater.hotUpdate()
      else finish(state)
    }
    const observer = { onVQHotUpdateInstanceCallBack: onState }
    // The timer must run before the first state is handled. If the updater has already finished,
    // `onState` ends the wait at once, and a timer started after that would never be cleared.
    restartTimer()
    // Registered before the check starts, so that no state announced right away is missed.
    updater.register(observer)
    if (updater.state === State.Idle || isFailure(updater.state)) updater.checkUpdate()
    else onState()
  })
}
