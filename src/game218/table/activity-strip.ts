import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import type { UiObject } from '../../platform/ui/object'
import { GameShare } from '../client/global-def'

/**
 * How the activities' entries (the icons that open the activities) are laid out during a hand and below the result.
 * null is the default layout, 1 a row.
 */
const LAYOUTS = { inGame: null, result: 1 }

/** Loads the entries of the activities, which are the icons that open them, and puts them into `holder`. */
export async function showActivityStrip(holder: UiObject, place: keyof typeof LAYOUTS): Promise<void> {
  const strip = await AppEmbedModule.instance.getActivityListComp(place, LAYOUTS[place], GameShare.GAME_ID)
  if (holder.isDisposed) strip?.dispose()
  else if (strip) holder.addChild(strip)
}
