import { loadNumerals } from '../assets/kit/font'

// Imported first: what the first window needs is on its way while the browser reads the rest of the app.

export const numerals = loadNumerals()
// Whoever needs it sees it fail.
import('../assets/resources/fui/base').catch(() => {})
