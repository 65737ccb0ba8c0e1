/** What the profile's window and its pages are made of. */
export const PROFILE_PACKS = ['userInfo', 'common', 'aristocrat', 'honorary', 'items'].map((name) => ({
  bundle: 'hall',
  path: `fui/${name}`,
}))
