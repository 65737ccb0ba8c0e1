import { clock } from '../../platform/base/clock'
import type { Capability, Fields, Plugin } from '../core/sdk-types'
import type { NativeBridge } from './native-bridge'

const INIT_WAIT = 15000

const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/** Passes the calls of one capability, such as "pay", on to a vendor's class in the native app. */
export abstract class Adapter implements Plugin {
  /** The capability of this adapter. The native app sends its replies in an event with the same name. */
  protected abstract readonly capability: Capability
  /** The last part of the native class's name. */
  protected abstract readonly role: string

  private hasStarted = false

  constructor(protected readonly bridge: NativeBridge) {}

  pluginName(): string {
    return this.bridge.vendor.name
  }

  pluginNameChinese(): string {
    return this.bridge.vendor.nameChinese
  }

  isInited(): boolean {
    const { bridge } = this
    return bridge.vendor.start === 'flagged' ? this.hasStarted : bridge.callStaticBool('SDKWrapper', 'staticIsInited')
  }

  pluginVersion(): string {
    return this.ask('staticGetPluginVersion')
  }

  init(params: Fields): void {
    this.start(JSON.stringify(params))
  }

  protected start(...args: string[]): void {
    const { bridge, capability } = this
    const { start } = bridge.vendor
    if (start === 'flagged' && this.hasStarted) return
    const name = `[${capital(bridge.plugin)}${capital(capability)}]`
    if (start !== 'plain') {
      const timer = clock.setTimeout(() => console.warn(`${name} init event timeout`), INIT_WAIT)
      // A slow phone may be ready only after the time-out, so keep the listener until another call replaces it.
      bridge.setNativeListener(capability, ({ action, code, msg }) => {
        if (action !== 'init') return
        clock.clearTimeout(timer)
        if (code === 0) this.hasStarted = true
        else console.error(`${name} init failed: ${msg || code}`)
      })
    }
    this.tell('staticInit', ...args)
  }

  protected get isUnready(): boolean {
    return this.bridge.vendor.start === 'flagged' && !this.hasStarted
  }

  protected tell(method: string, ...args: (string | number)[]): void {
    this.bridge.callStatic(this.role, method, ...args)
  }

  protected ask(method: string): string {
    return this.bridge.callStaticString(this.role, method)
  }

  protected askWhether(method: string): boolean {
    return this.bridge.callStaticBool(this.role, method)
  }
}
