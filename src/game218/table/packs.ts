const packs = (...names: string[]) => names.map((name) => ({ bundle: 'game218', path: `fui/${name}` }))

/** The UI packages that the screens of the table are built from. */
export const TABLE_PACKS = packs('gCommon', 'gMain', 'gCard')

/** Those of the windows after a hand. */
export const END_PACKS = packs('gCommon', 'gEnd')
