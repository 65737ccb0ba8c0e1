/** What the game's screens tell each other. */
export const GameEvents = {
  ExitGameRoom: 'ExitGameRoom',
  VoiceSpeakersUpdate: 'VoiceSpeakersUpdate',
  HandCardSelected: 'HandCardSelected',
  HandCardDoubleClick: 'HandCardDoubleClick',
  GameBgCLicked: 'GameBgCLicked',
  GameEndResultClose: 'GameEndResultClose',
  /** The player has asked the room for his next hand while the result was still open. */
  NextHandAsked: 'NextHandAsked',
  /** No hand is on, or the room is about to tell the table anew: every panel puts away what it shows of a hand. */
  TableCleared: 'TableCleared',
  RoomGoneStayStart: 'RoomGoneStayStart',
  ResetClock: 'ResetClock',
  ResetClockPos: 'ResetClockPos',
  MainCardTiped: 'MainCardTiped',
  LayoutModeChanged: 'LayoutModeChanged',
  HandCardsHeightChanged: 'HandCardsHeightChanged',
  /** Above the hand stand the buttons, and above these what the player may give as his tribute. */
  ButtonsPlaced: 'ButtonsPlaced',
  SilencePlayer: 'SilencePlayer',
  HandCardSelectionStateChanged: 'HandCardSelectionStateChanged',
  JHGongPlaySwapAnimationEnd: 'JHGongPlaySwapAnimationEnd',
  GongPaiHandSynced: 'GongPaiHandSynced',
  TeamContinueStart: 'TeamContinueStart',
  /** The player plays on with a mate who has asked him. */
  TeamInviteAgreed: 'TeamInviteAgreed',
  LastRoundGameEndToBoxEnd: 'LastRoundGameEndToBoxEnd',
  UserInfoSynced: 'UserInfoSynced',
} as const
