/** The connection to the phone's own app around this one. A browser has none, which is how the two are told apart. */
export interface NativeBridge {
  /** Messages go both ways. Each has a name and a text. */
  addListener(name: string, listener: (data: string) => void): void
  removeListener(name: string, listener: (data: string) => void): void
  dispatch(name: string, data?: string): void
  /** Called for every message from the phone's app, whatever its name. */
  onMessage: ((name: string, data: string | null) => void) | null
  /** Calls a static method of the phone's app. Its arguments depend on the phone's system. May throw. */
  callStatic(className: string, method: string, ...args: unknown[]): unknown
}

let bridge: NativeBridge | null = null

export const nativeBridge = (): NativeBridge | null => bridge

export const isNative = (): boolean => bridge !== null

export function useNativeBridge(next: NativeBridge | null): void {
  bridge = next
}
