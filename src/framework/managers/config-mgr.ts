import { mvc } from '../../net/core/mvc'
import { define, ObjectUtils } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { ResLoader } from '../core/res-loader'
import { getService } from '../core/service-center'

/** A remote parameter with this prefix changes a configuration: "app_global" changes "global". */
const OVERRIDE_PREFIX = 'app_'

const typeName = (value: unknown): string => (value === null ? 'null' : Array.isArray(value) ? 'array' : typeof value)

const content = () => getService('AppContentService')

/** The app's configurations by name, and its feature switches. */
export class ConfigManager {
  /** The switches of the app's features, set by the shell. */
  appSwitch: Record<string, unknown> = {}

  /**
   * The configurations by name. The record has no prototype, so that a remote parameter that the operator names
   * "app___proto__" does no harm.
   */
  private readonly configs: Record<string, unknown> = Object.create(null)
  private loading: Promise<boolean> = Promise.resolve(true)
  private ready = false

  /** Whether the operator's content has been read and applied to the configurations. */
  get configReady(): boolean {
    return this.ready
  }

  init(): void {
    this.loading = this.load()
  }

  /** Reads the operator's content, applies it to the configurations, and then sends `GameConfigLoaded`. */
  async loadConfigNative(): Promise<void> {
    logger.info('[App-ConfigMgr] NATIVE开始加载配置文件')
    await content()?.loadAppContent()
    // If the load that `init` began has failed, load again. If that fails too, `GameConfigLoadFail` is sent a second
    // time, because the first time there may have been no screen to show the failure.
    if (!(await this.loading) && !(await this.load())) return
    logger.info('[App-ConfigMgr] NATIVE配置文件加载完成')
    this.ready = true
    this.applyOverrides()
    mvc.send(EVT.GameConfigLoaded)
  }

  /** The value at a path such as "global.shopInstId". */
  getConfig<T>(path: string): T | undefined {
    let value: unknown = this.configs
    for (const step of path.split('.')) value = (value as Record<string, unknown> | null | undefined)?.[step]
    return (value ?? undefined) as T | undefined
  }

  getRemoteConfig<T>(parameter: string, fallback: T): T {
    return (content()?.getRemoteConfigValue(parameter) ?? fallback) as T
  }

  private async load(): Promise<boolean> {
    try {
      // Keep a copy, because `override` changes the configuration, and the asset must stay as it is.
      for (const { name, json } of await ResLoader.instance.loadDir(define.Config, 'json', define.ConfigBundle))
        this.configs[name] = JSON.parse(JSON.stringify(json ?? {}))
      // After a logout, `init` loads the files again, but the operator's content isn't read again. So apply the
      // content's parameters here.
      if (this.ready) this.applyOverrides()
      return true
    } catch (error) {
      logger.error('[config] 配置文件加载失败', error)
      mvc.send(EVT.GameConfigLoadFail, error)
      return false
    }
  }

  private applyOverrides(): void {
    for (const { parameter_name: parameter } of content()?.getRemoteConfig() ?? []) {
      if (parameter.startsWith(OVERRIDE_PREFIX)) this.override(parameter.slice(OVERRIDE_PREFIX.length), parameter)
    }
  }

  private override(name: string, parameter: string): void {
    if (!(name in this.configs)) {
      logger.debug('[App-ConfigMgr] 远程配置覆盖跳过(本地无此配置): ', parameter, name)
      return
    }
    const local = this.configs[name]
    const remote = this.getRemoteConfig<unknown>(parameter, null)
    if (remote === null) return
    const types = [typeName(local), typeName(remote)]
    if (local !== null && types[0] !== types[1]) {
      logger.warn('[App-ConfigMgr] 远程配置覆盖跳过(类型不匹配): ', parameter, name, ...types)
      return
    }
    this.configs[name] = ObjectUtils.isPlainObject(local) ? ObjectUtils.deepMerge(local, remote) : remote
    logger.debug('[App-ConfigMgr] 远程配置覆盖: ', parameter, name)
  }
}

export const configMgr = new ConfigManager()
laterSingletons.configMgr = configMgr
