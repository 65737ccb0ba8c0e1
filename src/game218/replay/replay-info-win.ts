/*
 * Fills a window with the end time and the `uuid` of a recorded hand, and copies the hand's replay
 * code on request. The copied code is longer than the text on the screen, because it also names
 * the player and the game.
 */
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { toast } from '../../framework/ui/tell'
import { OpenDataContextMgr } from '../../hall/common/open-data-context-mgr'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { TOVI } from '../../sdk/core/service'
import { Trace } from '../../shell/report/trace'
import { TABLE_PACKS } from '../table/packs'
import { type ReplayData, replayCode } from './replay-data'

/** Shows when the hand ended, and the code by which others find its replay. */
export class ReplayInfoWin extends FuiWinComp<{ replayData: ReplayData }> {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'replayInfoWin'

  private readonly ui = this.parts({ btn_close: UiButton, btn_copy: UiButton, txt_endTime: UiText, txt_uuid: UiText })

  protected override onUiLoad({ replayData }: this['createData']): void {
    const { btn_close, btn_copy, txt_endTime, txt_uuid } = this.ui
    txt_endTime.text = `对局结束时间: ${replayData.fileInfo.endTime}`
    txt_uuid.text = replayData.rgfHeader.uuid
    btn_close.onClick(() => this.closeWin())
    btn_copy.onClick(() => copyCode(replayData))
  }
}

async function copyCode(data: ReplayData): Promise<void> {
  // For the `uuid` "ab", player 7 and game 218, this gives "ab_7_218".
  const code = replayCode(data)
  Trace.logClickReplayButton(code, data.fileInfo.roomId, '二级弹窗-复制对局号')
  // If this gives false, nothing is copied and no toast appears, but the click has already been
  // reported.
  if (!(await OpenDataContextMgr.instance.ensurePrivacyAuthorized())) return
  const isCopied = await TOVI.Service.instance().copyToClipboard(code)
  toast(isCopied ? '牌局编号已复制' : '复制失败，请手动复制')
}
