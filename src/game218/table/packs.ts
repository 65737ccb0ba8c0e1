/** The UI packages that the screens of the table are built from. */
export const TABLE_PACKS = ['gCommon', 'gMain', 'gCard'].map((name) => ({ bundle: 'game218', path: `fui/${name}` }))
