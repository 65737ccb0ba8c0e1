/** What the game's protocol client tells the app. A view is a seat as the player sees it, a chair the server's. */
export const GameClientEvent = {
  GameOutCard: 'GameOutCard', // { gameEnd, cardType, curChairId: chair that played }
  GameCardPass: 'GameCardPass', // { lastChairId: view that passed, curChairId: view to play, maxChairId: chair, isJieFeng }
  GameStart: 'GameStart',
  GameDisCard: 'GameDisCard',
  GameEnd: 'GameEnd', // hand-end record
  GameTuoGuan: 'GameTuoGuan', // view
  GameCanPlay: 'GameCanPlay', // { flag: GongPaiState }
  GameBombTimesUpdate: 'GameBombTimesUpdate', // { operator: 'x' or '+', curBombTimes, winBombTimes }
  GameFriendCardUpdate: 'GameFriendCardUpdate', // chair
  GameUserRankUpdate: 'GameUserRankUpdate',
  GameContributeScoreUpdate: 'GameContributeScoreUpdate',
  GameXiPai: 'GameXiPai',
  GameXiPaiSingle: 'GameXiPaiSingle', // chair
  TeamCheckOver: 'TeamCheckOver',
  GameStartDoubleScene: 'GameStartDoubleScene',
  GameDoubleResult: 'GameDoubleResult',
  GameUserDouble: 'GameUserDouble', // view
  GameDoubleEnd: 'GameDoubleEnd',
  QiangChuSingle: 'QiangChuSingle', // view
  QiangChuResult: 'QiangChuResult', // view
  QiangChuUpdate: 'QiangChuUpdate',
  GameUserDataUpdate: 'GameUserDataUpdate',
  UpdateUserSaveBox: 'UpdateUserSaveBox', // amount saved in this hand
  GameResultClose: 'GameResultClose',
  GameFrameSceneComplete: 'GameFrameSceneComplete',
  GameFrameSceneBoxComplete: 'GameFrameSceneBoxComplete',
  RandomMain: 'RandomMain',
  UpdateOutCardTime: 'UpdateOutCardTime', // { viewId, isTiggPunishTip }
  UpdateUserRichCardVaild: 'UpdateUserRichCardVaild',
  GameCardSorts: 'CardSorts', // saved groups
  GameHuanGong: 'GameHuanGong', // view
  GameStartHuanGong: 'GameStartHuanGong',
  GameJinGong: 'GameJinGong', // view
  GameStartJinGong: 'GameStartJinGong',
  GameJHGongEnd: 'GameJHGongEnd', // swaps
  NeedBuyDoubleTool: 'NeedBuyDoubleTool', // { chairId, toolId, isNeedBuyFlag }
} as const

/** What happens to the table and its seats. */
export const GameRoomEvent = {
  StandUpReq: 'StandUpReq', // text
  StandUpAns: 'StandUpAns',
  GameInitFrameComplete: 'GameInitFrameComplete',
  GameUserReady: 'GameUserReady', // view
  GameUserCome: 'GameUserCome', // view
  GameUserLeft: 'GameUserLeft', // view; all four in turn when the player himself left
  GameSystemLeft: 'GameSystemLeft', // reason
  GameUserOffLine: 'GameUserOffLine', // view
  GameUserChat: 'GameUserChat', // { pos, msg, type } or { pos, msgType }
  GameUserUpdate: 'GameUserUpdate', // room user
  UseItem: 'UseItem', // { pos, toolId }
  UseInteractiveItem: 'UseInteractiveItem', // { useViewId, targetViewId, propId, count }
  ChangeSeat: 'ChangeSeat', // { isMyself, answerChairId, reqChairId }
} as const
