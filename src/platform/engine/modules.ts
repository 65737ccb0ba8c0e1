import { machineWork } from '../base/clock'

type Loading = <T>(load: () => Promise<T>) => Promise<T>

let loading: Loading = (load) => load()

/** The host knows what to do when a file of the app doesn't come. */
export function useModuleLoading(next: Loading): void {
  loading = next
}

/** Loads a module of the app: code, or data that is packaged as code. */
export const loadModule: Loading = (load) => machineWork(loading(load))
