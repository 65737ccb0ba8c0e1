/*
 * Starts and ends the app through a vendor's SDK and answers questions about the device. The base
 * class answers without the native app where the SDK offers nothing, and the subclass replaces
 * those answers with native calls. Native records arrive as JSON text, and a text that can't be
 * parsed leads to a default instead of an error.
 */
import type { Fields, SystemPlugin } from '../core/sdk-types'
import { Adapter } from './adapter'
import { parseRecord } from './native-bridge'

const FULL_BATTERY = { level: 100, isCharging: false }

/** The plug-in "system" of vendors whose SDK can only start and end the app. The other methods give fixed answers. */
export class BareSystemAdapter extends Adapter implements SystemPlugin {
  protected readonly capability = 'system'
  protected readonly role = 'SystemAdapter'

  /**
   * Takes no settings, so whatever the caller passes to `init` goes no further.
   */
  override init(): void {
    this.start()
  }

  /**
   * Names its class itself, because the version is read from `SDKWrapper` and not from the class
   * in `role`.
   */
  override pluginVersion(): string {
    return this.bridge.callStaticString('SDKWrapper', 'staticGetPluginVersion')
  }

  canKillAppProcess(): boolean {
    return this.bridge.vendor.mayKill ?? false
  }

  exitProgram(): void {
    this.tell('staticExitProgram')
  }

  getDownloadChannel(): string {
    return this.pluginName()
  }

  getSystemInfo(): Fields {
    return {}
  }

  isNetworkConnected(): boolean {
    return false
  }

  getNetworkType(): string {
    return 'none'
  }

  async getBatteryInfo(): Promise<Fields> {
    return FULL_BATTERY
  }

  setClipboardData(_text: string): void {}
  openLink(_url: string): void {}
  vibrateShort(_kind: string): void {}
  vibrateLong(): void {}
}

/** The plug-in "system" of vendors whose SDK also gives access to the device, such as its battery and clipboard. */
export class SystemAdapter extends BareSystemAdapter {
  private info?: Fields

  /**
   * Asks the native app once and keeps the answer. An unreadable answer is kept too, as {}, so
   * later calls don't ask again.
   */
  override getSystemInfo(): Fields {
    this.info ??= parseRecord(this.ask('staticGetSystemInfo')) ?? {}
    return this.info
  }

  override isNetworkConnected(): boolean {
    return this.askWhether('staticIsNetworkConnected')
  }

  override getNetworkType(): string {
    return this.ask('staticGetNetworkType')
  }

  override async getBatteryInfo(): Promise<Fields> {
    return parseRecord(this.ask('staticGetBatteryInfo')) ?? FULL_BATTERY
  }

  override setClipboardData(text: string): void {
    this.tell('staticSetClipboardData', text)
  }

  override openLink(url: string): void {
    this.tell('staticOpenLink', url)
  }

  override vibrateShort(kind: string): void {
    this.tell('staticVibrateShort', kind)
  }

  override vibrateLong(): void {
    this.tell('staticVibrateLong')
  }
}
