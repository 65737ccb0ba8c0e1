import { machineWork } from '../base/clock'
import type { Size } from '../base/geometry'
import { pictureUrl } from './assets'

type PictureLoader = (url: string) => Promise<Size | null>

let load: PictureLoader = async () => null

/** The page knows how to read pictures. */
export function usePictureLoader(next: PictureLoader): void {
  load = next
}

/** The size that a picture has of itself, once it has loaded; null when it doesn't load, and without a page. */
export const pictureSize = (src: string): Promise<Size | null> => machineWork(load(pictureUrl(src)))
