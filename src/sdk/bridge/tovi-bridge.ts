import { clock } from '../../platform/base/clock'
import { random } from '../../platform/base/random'
import { storage } from '../../platform/engine/storage'
import { isNative, nativeBridge } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'
import { askHost, callHarmony, isHarmony } from '../core/host-calls'
import { sdk } from '../core/ports'
import { browserDeviceInfo, type DeviceInfo, deviceSign } from './device-info'
import { onNativeEvent } from './native-events'

const REPLY_WAIT = 3000
const UNZIP_WAIT = 30000
const UNZIPPED = 'tovi_unzip_asset_callback'
const DEVICE_ID = 'tovi_device_id'

interface Question<T> {
  /** The operation's name, for the log and for the call on HarmonyOS. */
  call: string
  /** The name of the message that Android and iOS answer. */
  message: string
  /** The operation's argument, such as `{ url }`. HarmonyOS gets it as JSON, Android and iOS get only the value. */
  data?: Record<string, string>
  read(reply: string): T
  /** The text that is logged if the native app doesn't answer in time. */
  late: string
  otherwise: T
  /** The result if the call fails on HarmonyOS. If this field is missing, the result is `otherwise`. */
  uncalled?: T
  /** Gives the result in a browser, where there is no native app. */
  browser(): T
}

const warn = (call: string, text: string, ...more: unknown[]) => console.warn(`ToviBridge.${call}: ${text}`, ...more)

async function ask<T>(question: Question<T>, wait = REPLY_WAIT): Promise<T> {
  const { call, message, data, read, late, otherwise, uncalled = otherwise, browser } = question
  if (isHarmony()) {
    const reply = callHarmony(call, data && JSON.stringify(data))
    return reply === null ? uncalled : read(reply)
  }
  if (!isNative()) return browser()
  const reply = await askHost(message, wait, data && Object.values(data)[0])
  if (reply !== null) return read(reply)
  warn(call, late)
  return otherwise
}

/** Sends a command to the native app. In a browser, where there is no native app, calls `browser` instead. */
function tell(call: string, message: string, data?: Record<string, string>, browser?: () => void): void {
  if (isHarmony()) callHarmony(call, data && JSON.stringify(data))
  else if (isNative()) nativeBridge()?.dispatch(message, data && Object.values(data)[0])
  else if (browser) browser()
  else warn(call, 'there is no phone app around this one')
}

const textOrNull = (reply: string): string | null => reply || null

function parse<T>(text: string): T | null {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

export interface DownloadProgress {
  /** The downloaded part of the file, in percent. */
  percentage: number
  /** How many bytes were downloaded. `total` is the size of the whole file in bytes. */
  downloaded: number
  total: number
}

export interface Unzipped {
  isSuccess: boolean
  assetPath: string
}

/**
 * Operations of the native app. They never throw. In a browser, or if the native app doesn't answer, they use a
 * fallback.
 */
export const ToviBridge = {
  /** The first result of `getDeviceInfo`, kept until the app ends. */
  deviceInfo: null as DeviceInfo | null,

  isNativePlatform: isNative,
  isHarmonyNext: isHarmony,

  getDeviceId: (wait?: number): Promise<string | null> =>
    ask(
      {
        call: 'getDeviceId',
        message: 'tovi_get_device_id',
        read: textOrNull,
        late: '获取设备码超时',
        otherwise: null,
        browser: () => storage.get(DEVICE_ID),
      },
      wait,
    ),

  saveDeviceId: (deviceId: string, wait?: number): Promise<boolean> =>
    ask(
      {
        call: 'saveDeviceId',
        message: 'tovi_save_device_id',
        data: { deviceId },
        read: (reply) => reply === 'ok',
        late: '存储设备码超时',
        otherwise: false,
        browser: () => {
          try {
            storage.set(DEVICE_ID, deviceId)
            return true
          } catch {
            return false
          }
        },
      },
      wait,
    ),

  async getDeviceInfo(wait?: number): Promise<DeviceInfo | null> {
    if (ToviBridge.deviceInfo) return ToviBridge.deviceInfo
    const info = await ask<DeviceInfo | null>(
      {
        call: 'getDeviceInfo',
        message: 'tovi_get_device_info',
        read: (reply) => {
          const read = parse<DeviceInfo>(reply)
          if (!read) warn('getDeviceInfo', '解析设备信息失败')
          // On HarmonyOS the native app doesn't sign the uuid, so sign it here.
          return read?.uuid && isHarmony() ? { ...read, device_sign: deviceSign(read.uuid) } : read
        },
        late: '获取设备信息超时',
        otherwise: null,
        browser: browserDeviceInfo,
      },
      wait,
    )
    ToviBridge.deviceInfo ??= info
    return info
  },

  getAppVersion(wait?: number): Promise<string | null> {
    // The version for a browser, and for a native app that doesn't answer.
    const { appVersion, resVersion } = sdk.core.config
    const configured = appVersion ?? resVersion ?? null
    return ask(
      {
        call: 'getAppVersion',
        message: 'tovi_get_app_version',
        read: textOrNull,
        late: '获取App版本号超时',
        otherwise: configured,
        browser: () => configured,
      },
      wait,
    )
  },

  get32or64Bit: (wait?: number): Promise<string | null> =>
    ask<string | null>(
      {
        call: 'get32or64Bit',
        message: 'tovi_get_32_64_bit',
        read: textOrNull,
        late: '获取位数信息超时',
        otherwise: null,
        uncalled: '64',
        browser: () => null,
      },
      wait,
    ),

  getAbi: (wait?: number): Promise<string | null> =>
    ask<string | null>(
      {
        call: 'getAbi',
        message: 'tovi_get_abi',
        read: textOrNull,
        late: '获取 ABI 信息超时',
        otherwise: null,
        uncalled: 'arm64-v8a',
        browser: () => null,
      },
      wait,
    ),

  openUrl: (url: string): void => tell('openUrl', 'tovi_open_url', { url }, () => host.actions.openUrl(url)),

  /**
   * Resolves to whether the text was copied. Always true in a native app, which doesn't report whether it has copied
   * the text.
   */
  async copyToClipboard(text: string): Promise<boolean> {
    if (!isHarmony() && !isNative()) return host.actions.copyText(text)
    tell('copyToClipboard', 'tovi_copy_to_clipboard', { text })
    return true
  },

  startDownloadApk: (url: string): void => tell('startDownloadApk', 'tovi_start_download_apk', { url }),
  installApk: (): void => tell('installApk', 'tovi_install_apk'),
  openMarket: (): void => tell('openMarket', 'tovi_open_market'),

  onDownloadProgress(listener: (progress: DownloadProgress) => void): void {
    onNativeEvent('tovi_download_progress', (data) => {
      const progress = parse<DownloadProgress>(data)
      if (progress) listener(progress)
      else console.warn('[ToviBridge] 解析下载进度数据失败')
    })
  },

  onDownloadComplete(listener: () => void): void {
    onNativeEvent('tovi_download_complete', () => listener())
  },

  onDownloadFailed(listener: (code: number, msg: string) => void): void {
    onNativeEvent('tovi_download_failed', (data) => {
      const failure = parse<{ code: number; msg: string }>(data)
      if (failure) listener(failure.code, failure.msg)
      else console.warn('[ToviBridge] 解析下载失败数据失败')
    })
  },

  setBackPressedListener(listener: () => void): void {
    onNativeEvent('tovi_back_press', () => listener())
  },

  /** Unpacks an archive of the native app's package into the folder `destPath`. */
  unzipAsset(assetPath: string, destPath = '', wait = UNZIP_WAIT): Promise<Unzipped> {
    const failure = { isSuccess: false, assetPath }
    const harmony = isHarmony()
    if (!harmony && !isNative()) {
      warn('unzipAsset', 'there is no phone app around this one')
      return Promise.resolve(failure)
    }
    const reqId = `${clock.now()}-${random().toString(36).slice(2)}`
    return new Promise((resolve) => {
      const finish = (result: Unzipped) => {
        clock.clearTimeout(timer)
        stop()
        resolve(result)
      }
      const stop = onNativeEvent(UNZIPPED, (data) => {
        const result = parse<Unzipped & { reqId?: string }>(data)
        if (!result) finish(failure)
        else if (harmony && result.reqId === reqId) finish({ isSuccess: Boolean(result.isSuccess), assetPath })
        else if (!harmony && result.assetPath === assetPath) finish(result)
      })
      const timer = clock.setTimeout(() => {
        warn('unzipAsset', '解压超时')
        finish(failure)
      }, wait)
      if (harmony) callHarmony('unzipAsset', JSON.stringify({ reqId, assetPath, destPath }))
      else nativeBridge()?.dispatch('tovi_unzip_asset', JSON.stringify({ assetPath, destPath }))
    })
  },
}
