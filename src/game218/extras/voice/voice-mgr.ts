import { define } from '../../../framework/core/define'
import { EVT } from '../../../framework/core/evt'
import { logger } from '../../../framework/core/logger'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import * as bridge from '../../../sdk/core/bridge-events'
import { TOVI } from '../../../sdk/core/service'
import { currentClient } from '../../client/current-client'
import { GameEvents } from '../../client/game-events'

const RECORD = 'scope.record'
const OPEN = { muteMicrophone: false, muteEarphone: false }

const announce = () => mvc.send(GameEvents.VoiceSpeakersUpdate)

const allowsInSettings = async () => (await TOVI.Service.instance().openSetting()).auth?.[RECORD] === true

/**
 * Whether the app may use the microphone. Asks the player for his permission if necessary. If the app can't find out,
 * the result is true: without the permission, joining the voice group fails, and the player is told then.
 */
async function mayRecord(): Promise<boolean> {
  try {
    const allowed = (await TOVI.Service.instance().getUserSetting()).auth?.[RECORD]
    if (allowed) return true
    if (allowed === false) return await allowsInSettings().catch(() => false)
    if (await TOVI.Service.instance().authorize(RECORD)) return true
    toast('请再次点击加入语音以开启麦克风')
    return false
  } catch {
    return true
  }
}

/**
 * Lets the player join, mute and leave the voice group of his table. The group itself is run by the host, which is the
 * platform that runs the app.
 */
export class VoiceMgr {
  static readonly instance = new VoiceMgr()

  isInVoiceRoom = false
  /** The players who are speaking, by their ids in the voice chat. */
  speakersSet: ReadonlySet<string> = new Set()
  muteState: Readonly<typeof OPEN> = OPEN
  private groupId = ''
  /**
   * Whether the player wants to be in the voice group. Stays true while the app is in the background. When the app
   * returns to the foreground, the player joins the group again.
   */
  private isWanted = false
  private joining: 'no' | 'asking' | 'sent' = 'no'

  init(): void {
    mvc.offAll(this)
    mvc.on(EVT.BoxRoomDismissed, this.quit, this)
    mvc.on(EVT.BeKickedoutOfRoom, this.quit, this)
    mvc.on(bridge.BRIDGE_EVENT_JOIN_VOICE_ROOM_SUCCESS, this.onJoined, this)
    mvc.on(bridge.BRIDGE_EVENT_JOIN_VOICE_ROOM_FAIL, this.onJoinFailed, this)
    mvc.on(bridge.BRIDGE_EVENT_AUTH_MIC_FAIL, () => this.giveUp('麦克风授权失败'), this)
    mvc.on(bridge.BRIDGE_EVENT_VOIP_CHAT_SPEAKERS_CHANGED, this.onSpeakers, this)
    mvc.on(bridge.BRIDGE_EVENT_PLATFORM_ON_HIDE, this.leave, this)
    mvc.on(bridge.BRIDGE_EVENT_PLATFORM_ON_SHOW, this.onShow, this)
  }

  dispose(): void {
    this.quit()
    mvc.offAll(this)
  }

  /** Whether the players of this table can talk to each other. */
  isVoiceAvailable(): boolean {
    return mySelf.inTeam || (roomCtrl.box && currentClient()?.boxCreateOption.RealTimeVoice === '1')
  }

  async joinVoiceRoom(): Promise<void> {
    if (!TOVI.Service.instance().hasVoiceChat()) return toast('当前平台暂不支持语音聊天')
    if (this.isInVoiceRoom || this.joining !== 'no') return
    this.groupId = `${define.AppId}_${mySelf.team?.getTeamId() ?? roomCtrl.boxId}`
    this.isWanted = true
    this.joining = 'asking'
    this.muteState = OPEN
    if (!(await mayRecord())) this.giveUp('未开启麦克风权限')
    else if (this.isWanted) this.join()
  }

  toggleMicrophone(): void {
    this.mute({ ...this.muteState, muteMicrophone: !this.muteState.muteMicrophone })
  }

  toggleEarphone(): void {
    this.mute({ ...this.muteState, muteEarphone: !this.muteState.muteEarphone })
  }

  private mute(state: typeof OPEN): void {
    if (!this.isInVoiceRoom) {
      toast('请先加入语音房')
      return
    }
    TOVI.Service.instance().updateVoIPChatMuteConfig(state, {
      success: () => {
        this.muteState = state
        announce()
      },
      fail(code, message) {
        logger.error(`[VoiceMgr] 静音设置失败, code=${code}, msg=${message}`)
        toast('设置失败')
      },
    })
  }

  /** Joins the group. A player who returns from the background is as muted as he was before. */
  private join(): void {
    if (this.isInVoiceRoom || this.joining === 'sent') return
    this.joining = 'sent'
    TOVI.Service.instance().joinVoiceChat({ groupId: this.groupId, muteConfig: this.muteState })
  }

  private onJoined(): void {
    this.joining = 'no'
    this.isInVoiceRoom = true
    if (this.isWanted) announce()
    else this.leave()
  }

  private onJoinFailed({ code, message = '' }: { code: number; message?: string }): void {
    logger.error(`[VoiceMgr] 加入语音房失败, code=${code}, message=${message}`)
    if (message.includes('Already in room')) this.onJoined()
    else this.giveUp('语音加入失败')
  }

  private onSpeakers(change?: { openIdList?: string[] }): void {
    if (!this.isInVoiceRoom) return
    this.speakersSet = new Set(change?.openIdList)
    announce()
  }

  private onShow(): void {
    if (this.isWanted && this.joining === 'no' && this.isVoiceAvailable()) this.join()
  }

  private giveUp(reason: string): void {
    this.isWanted = false
    this.joining = 'no'
    toast(reason)
    announce()
  }

  private quit(): void {
    this.isWanted = false
    this.leave()
  }

  private leave(): void {
    this.joining = 'no'
    if (!this.isInVoiceRoom) return
    TOVI.Service.instance().exitVoiceChat()
    this.isInVoiceRoom = false
    this.speakersSet = new Set()
    announce()
  }
}
