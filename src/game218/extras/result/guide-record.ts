import { dataStorage } from '../../../framework/core/service-center'
import { clock } from '../../../platform/base/clock'
import { dayText } from '../../../sdk/http/calendar'
import { GameShare } from '../../client/global-def'

interface GuideRecord {
  advanceGuideDate: string
  advanceGuideTimes: number
}

const keyOf = (roomMode: number) => `AdvanceGuide_${GameShare.GAME_ID}${roomMode}`
const today = () => dayText(clock.date())

/** How often the app has invited the player today to move from rooms of this mode to higher rooms. */
export function guidesToday(roomMode: number): number {
  const record = dataStorage()?.get<GuideRecord>(keyOf(roomMode))
  return record?.advanceGuideDate === today() ? record.advanceGuideTimes : 0
}

export function countGuide(roomMode: number): void {
  const record: GuideRecord = { advanceGuideDate: today(), advanceGuideTimes: guidesToday(roomMode) + 1 }
  dataStorage()?.set(keyOf(roomMode), record)
}
