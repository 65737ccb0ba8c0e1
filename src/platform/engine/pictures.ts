import { machineWork } from '../base/clock'
import type { Size } from '../base/geometry'
import { pictureUrl } from './assets'
import type { Node } from './node'
import type { Visual } from './visual'

export type Picture = Extract<Visual, { kind: 'picture' }>

type PictureLoader = (url: string) => Promise<Size | null>

let load: PictureLoader = async () => null
let keep: (picture: Picture) => void = () => {}

/** Sets the functions that load pictures. The page calls this when it starts, because only a browser can load them. */
export function usePictureLoader(loader: PictureLoader, keeper: typeof keep): void {
  load = loader
  keep = keeper
}

/**
 * The picture's own size, once the picture has loaded. Null if the picture can't be loaded or the app runs without a
 * page.
 */
export const pictureSize = (src: string): Promise<Size | null> => machineWork(load(pictureUrl(src)))

/** Loads a picture in idle time and keeps it ready. Only for pictures that will certainly be shown. */
export const keepPicture = (picture: Picture): void => keep(picture)

/** Calls `keepPicture` for every picture that is visible in this node. */
export function keepPicturesOf({ visible, visual, children }: Node): void {
  if (!visible) return
  if (visual?.kind === 'picture') keep(visual)
  children.forEach(keepPicturesOf)
}
