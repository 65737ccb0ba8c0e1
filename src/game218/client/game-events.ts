/** The events that the game's screens send to each other. */
export const GameEvents = {
  ExitGameRoom: 'ExitGameRoom',
  VoiceSpeakersUpdate: 'VoiceSpeakersUpdate',
  HandCardSelected: 'HandCardSelected',
  HandCardDoubleClick: 'HandCardDoubleClick',
  GameBgCLicked: 'GameBgCLicked',
  GameEndResultClose: 'GameEndResultClose',
  /** The player has asked the room for his next hand while the result was still open. */
  NextHandAsked: 'NextHandAsked',
  /**
   * Tells every panel to clear what it shows of a hand. Sent when no hand is running, and before the room sends the
   * table's state again.
   */
  TableCleared: 'TableCleared',
  RoomGoneStayStart: 'RoomGoneStayStart',
  ResetClock: 'ResetClock',
  ResetClockPos: 'ResetClockPos',
  MainCardTiped: 'MainCardTiped',
  LayoutModeChanged: 'LayoutModeChanged',
  HandCardsHeightChanged: 'HandCardsHeightChanged',
  /**
   * The buttons above the hand have moved. `top` is the upper edge of the buttons, and of the cards from which the
   * player chooses a tribute.
   */
  ButtonsPlaced: 'ButtonsPlaced',
  SilencePlayer: 'SilencePlayer',
  HandCardSelectionStateChanged: 'HandCardSelectionStateChanged',
  JHGongPlaySwapAnimationEnd: 'JHGongPlaySwapAnimationEnd',
  GongPaiHandSynced: 'GongPaiHandSynced',
  TeamContinueStart: 'TeamContinueStart',
  /** The player has accepted an invitation to play on in a team. */
  TeamInviteAgreed: 'TeamInviteAgreed',
  LastRoundGameEndToBoxEnd: 'LastRoundGameEndToBoxEnd',
  UserInfoSynced: 'UserInfoSynced',
} as const
