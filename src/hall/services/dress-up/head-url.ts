import { avatarCacheManager } from '../../../framework/managers/avatar-cache-manager'
import { mySelf } from '../../../framework/managers/my-self'
import type { UiLoader } from '../../../platform/ui/loader'

/** The player's own picture as soon as it has been fetched, else his built-in one. */
export function loadSelfHead(loader: UiLoader): void {
  loader.url = avatarCacheManager.getUrl(mySelf.customFaceId) ?? `ui://common/${mySelf.faceId + 1}-1`
}
