export { Severity } from '../../sdk/core/sdk-defs'

/** The scene that the app must show after the event `GameStateChange`. */
export enum GameStateCode {
  Loading = 0,
  Plaza = 1,
  Gaming = 2,
  Wait = 3,
  Replaying = 4,
}

export enum ELoginErr {
  Failed = -1,
  Success = 0,
  AccessTokenWrong = 22,
  ClientVersionLow = 24,
}

export enum EUserTeamState {
  Ready = 0,
  Unready = 1,
}

export enum ETeamRoomChosenRet {
  Fail = -1,
  Success = 0,
  NotAllReady = 1,
  NoPermission = 2,
}

export enum EItemUseErr {
  success = 0,
  failed = 1,
  noItem = 2,
  noRight = 3,
  roomForbit = 4,
  inBlackList = 5,
  canNotUse = 6,
  sngFailed = 7,
  noTemplate = 8,
  gameIdMisMatch = 9,
  gaming0 = 10,
}

export enum ETeamOpeRes {
  Failed = -1,
  Success = 0,
  InTeam = 1,
  Full = 2,
  InviteExpire = 3,
  CtrlFail = 4,
  TeamModeNotMatch = 5,
}

/** What the player asks the lobby for: a new private room, or a place in an existing one. */
export enum BoxOptType {
  Invalid = -1,
  Create = 0,
  Join = 1,
}

export enum Gender {
  Male = 1,
  Female = 2,
}

export enum ReconnectSource {
  Plaza = 0,
  Room = 1,
}

export enum AudioType {
  Main = 0,
  Music = 1,
  Effect = 2,
}

/**
 * Events on the bus that report how loading or preloading a module's resources has ended. Their data is `{ moduleName,
 * success }`.
 */
export enum ResServiceEvent {
  ResLoadSuccessd = 'ResLoadSuccessd',
  ResLoadFailed = 'ResLoadFailed',
  ResPreLoadSuccessd = 'ResPreLoadSuccessd',
  ResPreLoadFailed = 'ResPreLoadFailed',
}

/**
 * The kinds of urgent waits. If an urgent wait and an ordinary wait run at once, the waiting overlay shows the text of
 * the urgent wait.
 */
export enum WAITING_SOURCE {
  LOADING = 'loading',
  ENTER_ROOM = 'enter-room',
  RECONNECT = 'reconnect',
  PAY = 'pay',
}

export enum PlazaErrorCode {
  UserTokenExpired = 1000,
  RequestFailed = 1001,
  RequestError = 1002,
  TimerError = 1003,
  RoomCloseError = 1004,
  RoomSocketError = 1005,
  PlazaSocketError = 1006,
  PlazaConnectError = 1007,
  RoomConnectError = 1008,
  BeKickedoutOfRoom = 1010,
  ConfigError = 1011,
  DownloadError = 1012,
  GameError = 1013,
  NotInActivityTime = 1014,
  RequestInProgress = 1015,
}

export enum LogLevel {
  DEBUG = 0,
  INFO = 1,
  WARN = 2,
  ERROR = 3,
  NONE = 4,
}
