import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import type { UiObject } from '../../platform/ui/object'
import { GameShare } from '../client/global-def'

/** The layout 1 is a row. */
const LAYOUTS = { inGame: null, result: 1 }

/** Puts the operator's entries for that place into the holder, when they have loaded. */
export async function showActivityStrip(holder: UiObject, place: keyof typeof LAYOUTS): Promise<void> {
  const strip = await AppEmbedModule.instance.getActivityListComp(place, LAYOUTS[place], GameShare.GAME_ID)
  if (holder.isDisposed) strip?.dispose()
  else if (strip) holder.addChild(strip)
}
