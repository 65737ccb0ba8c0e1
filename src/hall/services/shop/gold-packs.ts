/** The ribbon of a gold pack that gives `main` where its price alone would buy `raw`. */
export function bonusText(main: number, raw: number, isFirstCharge: boolean): string {
  const bonus = main - raw
  if (bonus <= 0 || raw <= 0) return ''
  if (!isFirstCharge) return `加送${Math.round(bonus / 10000)}万`
  return bonus === raw ? '首充双倍' : `加送${Math.round((bonus * 100) / raw)}%`
}

/** The operator names a file; the picture of that name lies in the package "common". */
export function packPicture(imagePath = ''): string {
  const name = imagePath.replace(/^.*[\\/]/, '').replace(/\.[^.]*$/, '')
  return name && `ui://common/${name}`
}
