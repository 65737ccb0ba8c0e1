import './platform/base/missing-methods'
import { useClock } from './platform/base/clock'
import { pageClock } from './platform/host/page-clock'
import { fetchSettings } from './platform/host/page-settings'

// main.ts imports this module first, so that the browser fetches the settings while it reads the rest of the app.

useClock(pageClock())
export const settings = fetchSettings()
