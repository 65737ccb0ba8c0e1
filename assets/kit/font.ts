import file from './art/numerals.ttf?inline'
import { numerals } from './tokens'

/**
 * Loads the font of the numerals, which comes with the script. The app waits for it, because numbers are measured while
 * screens are built.
 */
export async function loadNumerals(): Promise<void> {
  document.fonts.add(await new FontFace(numerals, `url(${file})`).load())
}
