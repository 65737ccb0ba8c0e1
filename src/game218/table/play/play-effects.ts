import { logger } from '../../../framework/core/logger'
import { getService } from '../../../framework/core/service-center'
import type { FuiComp } from '../../../framework/ui/fui-comp'
import { CardDef } from '../../../net/defs/card-def'
import type { UiComponent } from '../../../platform/ui/component'
import type { UiObject } from '../../../platform/ui/object'
import type { ComponentDef } from '../../../platform/ui/package'
import { skeletonAt, type UiSkeleton } from '../../../platform/ui/skeleton'
import { chain, killTweens } from '../../../platform/ui/tween'
import type { GamePayloads } from '../../client/event-payloads'
import type { GameClient } from '../../client/game-client'
import { VIEWS, type View, ViewId } from '../../client/global-def'
import type { HandEnd } from '../../client/settlement'
import { check } from '../../rules/card-rules'
import { groupTypeToSvrDef } from '../../rules/card-type-util'
import { OutCardType } from '../../rules/out-card-type'
import { BombTimesComp } from '../panels/bomb-times-comp'
import { GameSoundManager } from '../sound/game-sound-manager'
import { KINGS_FILE, PLAY_KINDS, RUNS_FILE } from './play-kinds'

/** Pixels from the anchor of an effect to the centre of the played cards. Negative values go up. */
const TO_CARDS = { own: -10, other: -40 }
/**
 * Pixels by which the effect of a rival's bomb is moved down from its usual place, because there is no room above his
 * cards.
 */
const OTHERS_BOMB_LOWER = 216
/**
 * Pixels by which the effect of the partner's bomb is moved down from its usual place. The word in the effect then fits
 * between the partner's cards and the player's own.
 */
const PARTNERS_BOMB_LOWER = 197
const OWN_BOMB_LOWER = 27
/**
 * Pixels by which the effect of the partner's four jokers is moved down from its usual place. Otherwise the word in the
 * effect would cover the partner's cards.
 */
const PARTNERS_KINGS_LOWER = 36
/**
 * For a straight flush, the badge with the multiplier is moved down by this many pixels, because the word in the effect
 * is shown at the usual place of the badge.
 */
const BELOW_NAME = 72
/** The `state` of a player whose win was cut to the limit. */
const WIN_CAPPED = 1
/**
 * Milliseconds for `rehearse`, which prepares the effects before the first play needs them. A new effect is built every
 * `every` milliseconds. Each effect is shown `from` milliseconds after it was built, and is hidden again after `until`
 * milliseconds.
 */
const REHEARSAL = { from: 128, until: 160, every: 64 }
/** Milliseconds after the start of a hand by which all cards are dealt. */
const DEAL_MS = 800
/**
 * Seconds between a play and its effect. Without this delay, the effect would begin in the same frame in which the
 * cards appear, and slow that frame down.
 */
const NEXT_FRAME = 0.01
/** An effect is made visible only this many seconds after its start, because its first frames are empty. */
const HEAD_START = 0.04

const anchorOf = (file: string | undefined, view: View) =>
  file === KINGS_FILE ? 'max_bomb_pos' : `card_typ_anmi_pos_${view}`

function loweredBy(type: OutCardType, view: View): number {
  if (type === OutCardType.FourKings) return view === ViewId.TOP ? PARTNERS_KINGS_LOWER : 0
  if (type !== OutCardType.Bomb || view === ViewId.ME) return 0
  return view === ViewId.TOP ? PARTNERS_BOMB_LOWER : OTHERS_BOMB_LOWER
}

/** Shows the effects of plays and of the end of a hand, and plays their sounds. Only one effect runs at a time. */
export class PlayEffects {
  private readonly skeletons = new Map<string, ComponentDef>()
  private running: { anchor: UiObject; skeleton: UiSkeleton } | null = null
  /**
   * The multiplier to show with the next play, as text. The room reports a new multiplier before the play that has
   * raised it.
   */
  private pendingTimes = ''
  private unrehearsed: { anchor: string; data: ComponentDef }[] = []
  private nextRehearsal = ''

  constructor(private readonly panel: FuiComp) {}

  /** Loads the effects before the first play, so that each can begin together with its cards. */
  async load(): Promise<void> {
    const resources = getService('ResService')
    const files = new Set(Object.values(PLAY_KINDS).flatMap(({ effect }) => effect?.file ?? []))
    for (const file of files) {
      const data = await resources?.load(file, 'skeleton', 'game218').catch((error: unknown) => {
        logger.warn('[HandCardsOpComp] 牌型动画加载失败', file, error)
      })
      if (data) this.skeletons.set(file, data)
    }
    this.unrehearsed = [...this.skeletons].flatMap(([file, data]) =>
      [...new Set(VIEWS.map((view) => anchorOf(file, view)))].map((anchor) => ({ anchor, data })),
    )
    this.rehearseIn(REHEARSAL.every)
  }

  /**
   * Stops the preparation of effects (`rehearse`) until the cards are dealt, because the preparation would slow down
   * the deal.
   */
  makeWayForDeal(): void {
    this.rehearseIn(DEAL_MS)
  }

  private rehearseIn(delay: number): void {
    this.panel.cancelSchedule(this.nextRehearsal)
    if (this.unrehearsed.length > 0) this.nextRehearsal = this.panel.scheduleOnce(delay, () => this.rehearse())
  }

  /**
   * Shows the next effect for a moment at its place, so that the browser has built it before it is needed. The player
   * doesn't notice, because an effect is empty before it is played.
   */
  private rehearse(): void {
    const next = this.running ? undefined : this.unrehearsed.shift()
    this.rehearseIn(REHEARSAL.every)
    if (!next) return
    const anchor = this.panel.getChild(next.anchor)!
    skeletonAt(anchor, next.data)
    this.panel.scheduleOnce(REHEARSAL.from, () => {
      anchor.visible ||= !this.running
    })
    this.panel.scheduleOnce(REHEARSAL.until, () => {
      anchor.visible = this.running?.anchor === anchor
    })
  }

  /** Stops the running effect. The function that should be called at the end of the effect isn't called. */
  stop(): void {
    if (!this.running) return
    this.running.skeleton.stop()
    killTweens(this.running.anchor)
    this.running.anchor.visible = false
    this.running = null
  }

  keepBombTimes({ operator, curBombTimes }: GamePayloads['GameBombTimesUpdate']): void {
    if (curBombTimes > 0) this.pendingTimes = `${operator}${curBombTimes}倍`
  }

  forgetBombTimes(): void {
    this.pendingTimes = ''
  }

  showPlay(client: GameClient): void {
    this.stop()
    const player = client.getSelfPlayer(client.maxChairId)
    if (!player) return
    const cards = player.chairData.curOutCardList
    const type = kindOf(client.maxCardType, cards)
    const value = CardDef.CARD_VALUE(cards.at(-1) ?? 0)
    const kind = PLAY_KINDS[type]
    logger.debug('playCardsTypeAnim ', type, value)
    kind?.voice(GameSoundManager.instance, player.gender, value)

    const isInMiddle = type === OutCardType.FourKings || client.maxPos === ViewId.ME
    const anchor = this.panel.getChild(anchorOf(kind?.effect?.file, client.maxPos))!
    const lower = loweredBy(type, client.maxPos)
    const belowName = type === OutCardType.SameColorLink ? BELOW_NAME : 0
    const offsetY = isInMiddle ? BombTimesComp.OFFSET_Y_SELF : BombTimesComp.OFFSET_Y_OTHER + belowName
    if (this.pendingTimes) BombTimesComp.show(this.panel, anchor.x, anchor.y + lower, this.pendingTimes, offsetY)
    this.forgetBombTimes()

    const data = kind?.effect && this.skeletons.get(kind.effect.file)
    if (!kind?.effect || !data) return
    if (kind.effect.file === RUNS_FILE) GameSoundManager.instance.playStraight()
    const skeleton = skeletonAt(anchor, data)
    const ownBomb = type === OutCardType.Bomb && client.maxPos === ViewId.ME ? OWN_BOMB_LOWER : 0
    skeleton.y = (isInMiddle ? TO_CARDS.own : TO_CARDS.other) + lower + ownBomb
    this.run(anchor, skeleton, kind.effect.animation)
  }

  showTakeOver(view: View, then: () => void): void {
    const anchor = this.panel.getChild<UiComponent>(`reception_pos${view}`)!
    this.stop()
    GameSoundManager.instance.playJieFeng()
    this.run(anchor, anchor.getChild<UiSkeleton>('jiefeng')!, 'jiefeng', then)
  }

  showScores(client: GameClient, { playerData }: HandEnd): void {
    for (const { chairId, score, state } of playerData) {
      const floating = this.panel.getChild<UiComponent>(`floating_score_${client.getViewFromChair(chairId)}`)!
      const side = score > 0 ? 'win' : 'lose'
      for (const child of floating.children) child.visible = child.name === side
      floating.setText(`${side}.txt`, `${score > 0 ? '+' : ''}${score}${state === WIN_CAPPED ? '(上限)' : ''}`)
      floating.visible = true
      floating.play('float', () => {
        floating.visible = false
      })
    }
  }

  private run(anchor: UiObject, skeleton: UiSkeleton, animation: string, then?: () => void): void {
    this.running = { anchor, skeleton }
    const end = () => {
      this.stop()
      then?.()
    }
    chain(anchor)
      .wait(NEXT_FRAME)
      .call(() => skeleton.play(animation, false, end))
      .wait(HEAD_START)
      .call(() => {
        anchor.visible = true
      })
  }
}

/** The type of a play. Some servers report the four jokers as an ordinary bomb, which is corrected here. */
function kindOf(told: OutCardType, cards: readonly number[]): OutCardType {
  const group = told === OutCardType.Bomb ? check(cards) : null
  return group && groupTypeToSvrDef(group) === OutCardType.FourKings ? OutCardType.FourKings : told
}
