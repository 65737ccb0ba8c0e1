import { clock } from '../base/clock'
import type { NativeBridge } from './bridge'

/**
 * A native app for tests. It answers the app by the functions in `answers` and `statics`, and records every message and
 * call that it gets.
 */
export class FakeNative implements NativeBridge {
  /** The functions that answer messages, by the message's name. An answer is sent under the same name. */
  readonly answers: Record<string, (data: string) => string> = {}
  /** The static methods, by "class.method". */
  readonly statics: Record<string, (...args: unknown[]) => unknown> = {}
  /** Every call of a static method, even if `statics` has no such method. */
  readonly called: { target: string; args: unknown[] }[] = []
  readonly told: { name: string; data: string }[] = []
  onMessage: NativeBridge['onMessage'] = null
  private readonly listeners = new Map<string, Set<(data: string) => void>>()

  addListener(name: string, listener: (data: string) => void): void {
    if (!this.listeners.has(name)) this.listeners.set(name, new Set())
    this.listeners.get(name)!.add(listener)
  }

  removeListener(name: string, listener: (data: string) => void): void {
    this.listeners.get(name)?.delete(listener)
  }

  dispatch(name: string, data = ''): void {
    this.told.push({ name, data })
    const answer = this.answers[name]
    if (answer) clock.setTimeout(() => this.say(name, answer(data)), 0)
  }

  /** Sends a message from the native app. */
  say(name: string, data = ''): void {
    this.onMessage?.(name, data)
    for (const listener of [...(this.listeners.get(name) ?? [])]) listener(data)
  }

  callStatic(className: string, method: string, ...args: unknown[]): unknown {
    const target = `${className}.${method}`
    this.called.push({ target, args })
    const run = this.statics[target]
    if (!run) throw new Error(`no method ${target}`)
    return run(...args)
  }
}
