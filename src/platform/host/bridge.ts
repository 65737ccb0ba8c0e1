/**
 * The phone's app around this one. A browser has none, and whether there is one is what tells a phone's
 * app from a page.
 */
export interface NativeBridge {
  /** Named messages with a text, both ways. */
  addListener(name: string, listener: (data: string) => void): void
  removeListener(name: string, listener: (data: string) => void): void
  dispatch(name: string, data?: string): void
  /** Hears every message from the phone's app, whatever its name. */
  onMessage: ((name: string, data: string | null) => void) | null
  /** Calls a static method by its name; what else it takes depends on the phone's system. May throw. */
  callStatic(className: string, method: string, ...args: unknown[]): unknown
}

let bridge: NativeBridge | null = null

export const nativeBridge = (): NativeBridge | null => bridge

export const isNative = (): boolean => bridge !== null

export function useNativeBridge(next: NativeBridge | null): void {
  bridge = next
}
