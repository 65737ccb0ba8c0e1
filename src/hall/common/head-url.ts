import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'
import { mySelf } from '../../framework/managers/my-self'
import type { UiLoader } from '../../platform/ui/loader'

interface Face {
  faceId: number
  customFaceId: string
  /** The address of a picture, for who has no built-in one. */
  head?: string
}

/** The ids count from 0. */
export const builtInHead = (faceId: number): string => `ui://common/${faceId + 1}-1`

/** A player's own picture as soon as it has been fetched, else his built-in one. */
export const headUrl = ({ faceId, customFaceId, head = '' }: Face): string =>
  avatarCacheManager.getUrl(customFaceId) ?? (faceId >= 0 ? builtInHead(faceId) : head)

export function loadSelfHead(loader: UiLoader): void {
  loader.url = headUrl(mySelf)
}
