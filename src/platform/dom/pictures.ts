import type { Size } from '../base/geometry'

export async function loadPicture(url: string): Promise<Size | null> {
  const image = new Image()
  image.src = url
  try {
    await image.decode()
    return { width: image.naturalWidth, height: image.naturalHeight }
  } catch {
    return null
  }
}
