import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import type { UiObject } from '../../platform/ui/object'
import { GameShare } from '../client/global-def'

/** The layout of the entries at each place: null keeps the list's own, 1 makes a row. */
const LAYOUTS = { inGame: null, result: 1 }

/** Loads the activities' entries for `place` and puts them into `holder`. */
export async function showActivityStrip(holder: UiObject, place: keyof typeof LAYOUTS): Promise<void> {
  const strip = await AppEmbedModule.instance.getActivityListComp(place, LAYOUTS[place], GameShare.GAME_ID)
  if (holder.isDisposed) strip?.dispose()
  else if (strip) holder.addChild(strip)
}
