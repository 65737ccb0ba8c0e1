import { EUserTeamState } from '../../framework/core/enums'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { toast } from '../../framework/ui/tell'
import type { ByteArchive } from '../../net/core/byte-archive'
import type { GameClient } from './game-client'
import { GameClientEvent } from './game-client-interface'
import { GameInstance } from './game-instance'
import { GameShare } from './global-def'
import { cards, four, list } from './readers/fields'

/** What the settlement of a hand says about one player. */
export interface HandEndPlayer {
  chairId: number
  score: number
  /** The player's place in the order of finishing, from 1 to 4. */
  rank: number
  cardNum: number
  /** The cards that the player had left. */
  cardList: number[]
  totalScore: number
  awardTicket: number
  totalRankCount: number
  /** The reason for an unusual score, such as auto-play or too few coins. */
  state: number
  id: number
  name: string
  head: string
  faceId: number
  customFaceId: string
  doubleTimesFlag: number
  doubleTimes: number
  /** 0 a rival, 1 the player himself, 2 his partner. */
  type: 0 | 1 | 2
}

/** The result of a hand. */
export interface HandEnd {
  /** 0 if the hand was played to its end, 1 if it was broken off. */
  reason: number
  chairId: number
  myChairId: number
  promoteScore: number
  promoteMode: number
  infiniteBeans: number
  loserValue: number
  /** The players, ordered by chair. */
  playerData: HandEndPlayer[]
  /** The players' scores, in the order of `ViewId`. */
  playerScore: number[]
  rivalDoubles: number[]
  myRank: number
  isWin: boolean
  bombTimes: number
  /**
   * How the winning team has finished. 0: first and second, and the player's team has won. 2: first and second, and the
   * player's team has lost. 3: first and third. 1: first and last.
   */
  winType: number
  /** The factor by which the score is multiplied because of the places in which the players have finished. */
  rate?: number
  minRound: number
  gameEndTime: number
  /** Whether this was the last hand of the private room. Missing in all other rooms. */
  boxEnd?: boolean
  /** True if the private room was dissolved before its last hand. This result is the last one that the room shows. */
  boxDismiss?: boolean
}

/**
 * How a hand has ended for the player's team. The key is the sum of the places in which the player and his partner have
 * finished.
 */
const outcomes: { readonly [sum: number]: { winType: number; rate: number } } = {
  3: { winType: 0, rate: 4 },
  4: { winType: 3, rate: 2 },
  5: { winType: 1, rate: 1 },
  6: { winType: 3, rate: 2 },
  7: { winType: 2, rate: 4 },
}

/** The number of bytes to skip. These bytes hold scores that this app doesn't need. */
const OTHER_SCORES = 152

function read(client: GameClient, a: ByteArchive) {
  const told = {
    reason: a.u8(),
    chairId: a.u16(),
    scores: four(() => a.i32()),
    ranks: four(() => a.u8()),
    hands: four(() => cards(a)),
    totals: four(() => a.i32()),
    tickets: four(() => a.u8()),
    rankCounts: four(() => a.i32()),
    states: four(() => a.u8()),
  }
  a.view(OTHER_SCORES)
  const bombs = () => list(a, () => a.pop(['uint8', 'int32', 'uint8', 'uint8', 'uint8']), a.u8())
  if (client.isBoxMode) four(() => [a.u32(), bombs()])
  a.bool()
  const levels = [a.u8(), a.u8()]
  a.pop(['uint32', 'uint32', 'uint32', 'uint32'])
  return { ...told, levels, boxEnd: a.bool(), gameEndTime: a.i64() }
}

/** Reads the message about the end of a hand, which was either played to its end or broken off. */
export function readHandEnd(client: GameClient, a: ByteArchive): void {
  const { reason, chairId, levels, boxEnd, gameEndTime, ...told } = read(client, a)
  const { myChairId, promoteScore, promoteMode, playerList, _infiniteBeans: infiniteBeans } = client
  client._infiniteBeans = 0
  client.mainCardValue = levels
  if (reason === 1 && !roomCtrl.box) {
    toast('游戏已经解散')
    client.resetData()
    client.updatePlayers()
    GameInstance.instance.abandonHand(client)
    return
  }

  const partner = client.getFriendChairId(myChairId)
  const playerData = playerList.map((player, chair): HandEndPlayer => {
    const cardList = told.hands[chair]!
    return {
      chairId: chair,
      score: told.scores[chair]!,
      rank: told.ranks[chair]!,
      cardNum: cardList.length,
      cardList,
      totalScore: told.totals[chair]!,
      awardTicket: told.tickets[chair]!,
      totalRankCount: told.rankCounts[chair]!,
      state: told.states[chair]!,
      id: player.dwID,
      // The name is missing if that player left the room while the player of this app had lost the connection.
      name: player.strName || '已离开',
      head: player.headUrl,
      faceId: player.faceId,
      customFaceId: player.customFaceId,
      doubleTimesFlag: player.chairData.doubleTimesFlag,
      doubleTimes: player.chairData.doubleTimesGameTimes,
      type: chair === myChairId ? 1 : chair === partner ? 2 : 0,
    }
  })
  const myRank = told.ranks[myChairId] ?? 0
  const partnerRank = told.ranks[partner] ?? 0
  const isWin = myRank === 1 || partnerRank === 1
  const record: HandEnd = {
    reason,
    chairId,
    myChairId,
    promoteScore,
    promoteMode,
    infiniteBeans,
    loserValue: client._loserValue,
    playerData,
    playerScore: playerData.map((_, view) => told.scores[client.getChairFromView(view)]!),
    rivalDoubles: client.getRivalDoubles(),
    myRank,
    isWin,
    bombTimes: isWin ? client.getWinBombTimes() : client.getLoseBombTimes(),
    ...(outcomes[myRank + partnerRank] ?? { winType: 0 }),
    minRound: client.getTable()?.getMinRound() ?? 0,
    gameEndTime,
    ...(client.isBoxMode ? { boxEnd } : {}),
  }

  plazaCtrl.queryScore()
  client.setGameScene(GameShare.GAME_SCENE_FREE)
  for (const [chair, player] of playerList.entries()) {
    player.resetChairGameData()
    Object.assign(player.chairData, { lastScore: told.scores[chair], totalScore: told.totals[chair] })
  }
  // `resetChairGameData` has also cleared states that are still valid, such as which players are offline. This call
  // sets these states again.
  client.updatePlayers()
  client.isGameEnd = true
  // Clears the items in use, such as the card counter, because an item is valid for one hand only. This can't wait
  // until the next hand starts, because by then the player may have used new ones.
  client.toolStateMap = []

  if (client.isBoxMode) {
    // If the room is dissolved (`reason` 1) after at least one complete hand, this result is stored, and is shown when
    // the room closes.
    const hasStandings = client.getCurrentRound() > 1 || told.totals.some((total) => total !== 0)
    if (reason === 1 && !boxEnd && hasStandings) GameInstance.instance.boxDismissEndData = record
  } else if (mySelf.inTeam && !mySelf.isCaptain) roomCtrl.checkTeamStatus(EUserTeamState.Unready)
  if (reason === 0) client.dispatchEvent(GameClientEvent.GameEnd, record)
  else GameInstance.instance.abandonHand(client)
}
