import { useClock } from './platform/base/clock'
import { pageClock } from './platform/host/page-clock'
import { fetchSettings } from './platform/host/page-settings'

// Imported first: the settings are on their way while the browser reads the rest of the app.

useClock(pageClock())
export const settings = fetchSettings()
