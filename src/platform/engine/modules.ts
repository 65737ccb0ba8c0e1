import { machineWork } from '../base/clock'

type Loading = <T>(load: () => Promise<T>) => Promise<T>

let loading: Loading = (load) => load()

/**
 * Replaces the function that loads modules. The function for browsers tries twice, and then offers the player a reload.
 */
export function useModuleLoading(next: Loading): void {
  loading = next
}

/** Loads a module of the app: code, or data that is packaged as code. */
export const loadModule: Loading = (load) => machineWork(loading(load))
