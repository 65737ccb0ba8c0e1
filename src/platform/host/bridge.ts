/** The connection to the native app in which this app runs on a phone. In a browser there is none. */
export interface NativeBridge {
  /** Calls `listener` for each message with this name from the native app. */
  addListener(name: string, listener: (data: string) => void): void
  removeListener(name: string, listener: (data: string) => void): void
  /** Sends a message to the native app. */
  dispatch(name: string, data?: string): void
  /** Called for every message from the native app, whatever its name. */
  onMessage: ((name: string, data: string | null) => void) | null
  /** Calls a static method of the native app. The arguments depend on the phone's system. May throw. */
  callStatic(className: string, method: string, ...args: unknown[]): unknown
}

let bridge: NativeBridge | null = null

export const nativeBridge = (): NativeBridge | null => bridge

export const isNative = (): boolean => bridge !== null

export function useNativeBridge(next: NativeBridge | null): void {
  bridge = next
}
