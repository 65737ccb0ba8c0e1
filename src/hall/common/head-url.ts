import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'
import { mySelf } from '../../framework/managers/my-self'
import type { UiLoader } from '../../platform/ui/loader'

interface Face {
  faceId: number
  customFaceId: string
  /** The address of the player's picture if `faceId` is negative, which means that he has no built-in one. */
  head?: string
}

/** `faceId` counts from 0, but the pictures are numbered from 1. */
export const builtInHead = (faceId: number): string => `ui://common/${faceId + 1}-1`

/**
 * The URL of the picture that the player has uploaded. If this picture hasn't been fetched, the URL of his built-in
 * picture, or `head`.
 */
export const headUrl = ({ faceId, customFaceId, head = '' }: Face): string =>
  avatarCacheManager.getUrl(customFaceId) ?? (faceId >= 0 ? builtInHead(faceId) : head)

export function loadSelfHead(loader: UiLoader): void {
  loader.url = headUrl(mySelf)
}
