/** What a crash report is about. */
export enum CrashDef {
  /**
   * Each value repeats its member's name, and this text is what goes out as the event's name.
   * `reportFault` takes the type `${CrashDef}`, so callers may pass the plain text instead of the
   * member, and changing a value also changes what they may pass.
   */
  xvJSError = 'xvJSError',
  xvRemoteFetchFail = 'xvRemoteFetchFail',
  xvAppManagerFail = 'xvAppManagerFail',
  xvServiceUnregister = 'xvServiceUnregister',
  xvGotoUrlFail = 'xvGotoUrlFail',
  xvEnterRoomFail = 'xvEnterRoomFail',
  xvSignInActivityFail = 'xvSignInActivityFail',
  xvFirstRechargeFail = 'xvFirstRechargeFail',
  xvNewVersionPerksFail = 'xvNewVersionPerksFail',
  xvMallConfigFail = 'xvMallConfigFail',
  xvLuckyCritActivityFail = 'xvLuckyCritActivityFail',
  xvInviteBoxActivityFail = 'xvInviteBoxActivityFail',
  xvPlazaVideoActivityFail = 'xvPlazaVideoActivityFail',
  xvDailyShareActivityFail = 'xvDailyShareActivityFail',
  xvGameStartFail = 'xvGameStartFail',
  xvGameReadyFail = 'xvGameReadyFail',
  xvGamingFail = 'xvGamingFail',
  xvGameEndFail = 'xvGameEndFail',
}

/**
 * A code has eight digits:
 * - 2 for the area: 30 scripts, 31 app, 32 activities and mall, 33 games.
 * - 3 for the group in this area. App: 001 bundles and remote content, 002 configuration and start-up, 003 services,
 *   004 jump links, 005 rooms. Games: the id of the game.
 * - 3 for the failure.
 */
export enum CrashErrorCode {
  // A script error that nobody caught.
  JSError = 30000000,

  /**
   * Area 31, group 001: `BundleCheckFail` is 31, 001 and failure 001. TypeScript accepts two
   * members with the same number, so check that a new number is free, or reports can't tell the
   * two failures apart.
   */
  BundleCheckFail = 31001001,
  BundleUpdateFail = 31001002,
  LoadingHotUpdateFail = 31001003,
  RemoteUpdateWriteManifestFail = 31001004,
  RemoteUpdateWriteUpdatedManifestFail = 31001005,
  RemoteUpdateHandleError = 31001006,
  GameBundleUpdateFail = 31001007,
  DressupLoadFail = 31001008,
  RemoteUpdateCheckUpdateFail = 31001009,
  RemoteUpdateInitAssetsManagerFail = 31001010,
  RemoteUpdatePrepareManifestException = 31001011,
  RemoteUpdateLoadBuiltinManifestFail = 31001012,
  RemoteUpdateReadJsonFileFail = 31001013,
  RemoteUpdateJsonStringifyFail = 31001014,
  RemoteUpdateReadJsonError = 31001015,

  /**
   * Group 002, where the failures count from 001 again.
   */
  AppStaticJsonLoadFail = 31002001,
  AppManagerInitFail = 31002002,

  DressupResServiceFail = 31003001,
  LoadingResServiceFail = 31003002,

  /**
   * Group 004: for a game, a room and a plugin, a missing id or name has another code than one
   * that was given but not found.
   */
  GotoGameIdUndefined = 31004001,
  GotoGameNodeNotFound = 31004002,
  GotoRoomIdUndefined = 31004003,
  GotoRoomInfoNotFound = 31004004,
  GotoPluginNameUndefined = 31004005,
  GotoPluginNotFound = 31004006,
  UrlCheckException = 31004007,

  RoomInfoGetFail = 31005001,

  /**
   * Area 32 has a group for each activity, and the mall has 004 among them.
   * `LuckyCriticalPurchaseFail` is 32, 005 and failure 003.
   */
  LuckSignConfigNotFound = 32001001,
  LuckSignRequestInfoFail = 32001002,
  LuckSignDoSigninFail = 32001003,
  LuckSignDataStorageFail = 32001004,
  FirstRechargeDataStorageFail = 32002001,
  NewVersionPerksRequestInfoFail = 32003001,
  NewVersionPerksDoSigninFail = 32003002,
  MallItemConfigNotExist = 32004001,
  LuckyCriticalConfigNotFound = 32005001,
  LuckyCriticalDataStorageFail = 32005002,
  LuckyCriticalPurchaseFail = 32005003,
  InviteConfigNotFound = 32006001,
  VideoGoldConfigNotFound = 32007001,
  DailyShareConfigNotFound = 32008001,

  /**
   * In area 33 the group is the game's id, so 33202201 is failure 201 of game 202.
   */
  Game202ClientEmpty = 33202001,
  Game202RemoveCardsNoData = 33202201,
  Game202RemoveCardsMatchFail = 33202202,
  Game202BombAnimationLoadFail = 33202203,
  Game202BombImageLoadFail = 33202204,
  Game202MallPrototypeNotFound = 33202205,
  Game202PurchaseException = 33202206,
  Game202CardsHelpServiceFail = 33202207,
  Game202CardsHelpConfigFail = 33202208,
  Game202DoubleServiceFail = 33202209,
  Game202DoubleConfigFail = 33202210,
  /**
   * The same failure can have different last digits in the two games: `MallPrototypeNotFound` ends
   * in 205 for game 202 but in 203 for game 218. Don't work out one game's code from the other's.
   */
  Game218ClientEmpty = 33218001,
  Game218SelfPlayerError = 33218002,
  Game218UserInfoClientError = 33218101,
  Game218UserInfoPlayerError = 33218102,
  Game218RemoveCardsNoData = 33218201,
  Game218RemoveCardsMatchFail = 33218202,
  Game218MallPrototypeNotFound = 33218203,
  Game218PurchaseException = 33218204,
  Game218CardsHelpServiceFail = 33218205,
  Game218CardsHelpConfigFail = 33218206,
  Game218DoubleServiceFail = 33218207,
  Game218DoubleConfigFail = 33218208,
}

/**
 * Puts a "C" before the decimal number: `JSError` becomes "C30000000".
 */
export const toCrashErrorCode = (code: CrashErrorCode): string => `C${code}`
