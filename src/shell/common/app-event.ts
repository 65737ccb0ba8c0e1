/** The shell's own events on the bus. */
export enum AppEvent {
  WillRestart = 'WillRestart',
  /** The app has learned how often the player may still buy each mall item, or one of these numbers has changed. */
  MallDynDataReady = 'MallDynDataReady',
  /** An earlier payment has brought the goods for which the player was about to pay again. */
  PaymentForgone = 'PaymentForgone',
}

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<AppEvent, undefined> {}
}
