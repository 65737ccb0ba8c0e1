import type { Visual } from '../../platform/engine/visual'

/** Wider than the design, so that wide windows show more of it. */
export const LANDSCAPE = { width: 2048, height: 768 }

export type Landscape = 'login' | 'hall'

/** What stands behind all screens. */
export const landscape = (name: Landscape): Visual => ({
  kind: 'picture',
  src: `kit/art/scene/${name}.svg`,
  fit: 'cover',
})
