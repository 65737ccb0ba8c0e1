/** What the game's screens tell each other. */
export const GameEvents = {
  ExitGameRoom: 'ExitGameRoom',
  VoiceSpeakersUpdate: 'VoiceSpeakersUpdate',
  HandCardSelected: 'HandCardSelected', // selection
  HandCardDoubleClick: 'HandCardDoubleClick',
  GameBgCLicked: 'GameBgCLicked',
  GameEndResultClose: 'GameEndResultClose', // {} or { isUpLevel }
  RoomGoneStayStart: 'RoomGoneStayStart',
  ResetClock: 'ResetClock', // { time, x, y, scale, isHide, shakeTime?, callBack? } or { isHide }
  ResetClockPos: 'ResetClockPos', // { x, y, isFourceShow? }
  MainCardTiped: 'MainCardTiped',
  LayoutModeChanged: 'LayoutModeChanged', // 'row' or 'col'
  HandCardsHeightChanged: 'HandCardsHeightChanged', // { height, cardH, collapsedSpacing, center4Height }
  SilencePlayer: 'SilencePlayer', // { playerId, isSilence }
  HandCardSelectionStateChanged: 'HandCardSelectionStateChanged', // { isSelecting, touchedLargeStack }
  JHGongPlaySwapAnimationEnd: 'JHGongPlaySwapAnimationEnd', // { viewId1, viewId2 }
  GongPaiHandSynced: 'GongPaiHandSynced', // { synced }
  TeamContinueStart: 'TeamContinueStart',
  LastRoundGameEndToBoxEnd: 'LastRoundGameEndToBoxEnd', // hand-end record
  UserInfoSynced: 'UserInfoSynced',
} as const
