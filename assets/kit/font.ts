import file from './art/numerals.ttf?inline'
import { numerals } from './tokens'

/** Numbers are measured while screens are built, so the page waits for their font, which comes with the script. */
export async function loadNumerals(): Promise<void> {
  document.fonts.add(await new FontFace(numerals, `url(${file})`).load())
}
