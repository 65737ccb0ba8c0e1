export enum MallItemType {
  Wealth = 0,
  Item = 1,
  Gift = 2,
  Member = 3,
  OldMonthCard = 4,
  Diamond = 5,
  SaveBox = 6,
  MonthCard = 7,
  NewSaveBox = 8,
  HB = 9,
  Subscribe = 10,
  TelephoneFare = 11,
  CashEnvelope = 12,
  VirtualVIP = 13,
  QQEnvelope = 14,
  Entity = 15,
  GiftCard = 16,
  Currency = 17,
  SpecialNo = 18,
}

/** What a mall item is paid with. */
export enum MallPriceType {
  Free = 0,
  /** The premium coin, which money buys. */
  ZB = 1,
  Wealth = 2,
  Hpbean = 3,
  Ticket = 4,
  Item = 5,
  /** A rewarded video. */
  Advise = 9,
  /** Money: for recharges only. */
  Cash = 9999,
}

export enum SaleTarget {
  AllUsers = 0,
  AristocratUsers = 2,
  LotteryUsers = 3,
}

export enum QuestTimeLimitType {
  Daily = 1,
  Weekly = 2,
  SpecificTime = 3,
  SpecificDuration = 4,
}

export enum QuestFlag {
  AutoReward = 1,
  NotCancelable = 4,
  AutoAccept = 65536,
  RepetitiveAccept = 131072,
}
