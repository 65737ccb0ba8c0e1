import { numerals } from './tokens'

/** Numbers are measured while screens are built, so the page waits for their font before it starts. */
export async function loadNumerals(): Promise<void> {
  const face = new FontFace(numerals, `url(${new URL('./art/numerals.ttf', import.meta.url)})`)
  document.fonts.add(await face.load())
}
