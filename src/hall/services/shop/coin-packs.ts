/** The text on a coin pack's ribbon. `main` is how many coins the pack gives, `raw` how many without its bonus. */
export function bonusText(main: number, raw: number, isFirstCharge: boolean): string {
  const bonus = main - raw
  if (bonus <= 0 || raw <= 0) return ''
  if (!isFirstCharge) return `加送${Math.round(bonus / 10000)}万`
  return bonus === raw ? '首充双倍' : `加送${Math.round((bonus * 100) / raw)}%`
}

/** The picture of a pack. The operator names a file, and the package "common" has a picture with the file's name. */
export function packPicture(imagePath = ''): string {
  const name = imagePath.replace(/^.*[\\/]/, '').replace(/\.[^.]*$/, '')
  return name && `ui://common/${name}`
}
