import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'

/** A player's own picture as soon as it has been fetched, else his built-in one. */
export const headUrl = ({ faceId, customFaceId }: { faceId: number; customFaceId: string }): string =>
  avatarCacheManager.getUrl(customFaceId) ?? `ui://common/${faceId + 1}-1`
