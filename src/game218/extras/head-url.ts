import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'

interface Face {
  faceId: number
  customFaceId: string
  /** The address of a picture, for who has no built-in one. */
  head?: string
}

/** A player's own picture as soon as it has been fetched, else his built-in one. */
export const headUrl = ({ faceId, customFaceId, head = '' }: Face): string =>
  avatarCacheManager.getUrl(customFaceId) ?? (faceId >= 0 ? `ui://common/${faceId + 1}-1` : head)
