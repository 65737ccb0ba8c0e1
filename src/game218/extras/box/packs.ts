/**
 * Shared by the windows for the closing vote and the scores.
 */
export const BOX_PACKS = [{ bundle: 'game218', path: 'fui/gBox' }]
