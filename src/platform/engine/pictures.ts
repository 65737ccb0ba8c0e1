import { machineWork } from '../base/clock'
import type { Size } from '../base/geometry'
import { pictureUrl } from './assets'
import type { Node } from './node'
import type { Visual } from './visual'

export type Picture = Extract<Visual, { kind: 'picture' }>

type PictureLoader = (url: string) => Promise<Size | null>

let load: PictureLoader = async () => null
let keep: (picture: Picture) => void = () => {}

/** The page knows how to read pictures. */
export function usePictureLoader(loader: PictureLoader, keeper: typeof keep): void {
  load = loader
  keep = keeper
}

/** The size that a picture has of itself, once it has loaded; null when it doesn't load, and without a page. */
export const pictureSize = (src: string): Promise<Size | null> => machineWork(load(pictureUrl(src)))

/** For a picture that is going to be shown for certain: it is fetched and read in idle time, and stays ready. */
export const keepPicture = (picture: Picture): void => keep(picture)

/** The same for all that this node would show. */
export function keepPicturesOf({ visible, visual, children }: Node): void {
  if (!visible) return
  if (visual?.kind === 'picture') keep(visual)
  children.forEach(keepPicturesOf)
}
