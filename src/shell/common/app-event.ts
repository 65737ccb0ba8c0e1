/** The shell's own events on the bus. */
export enum AppEvent {
  WillRestart = 'WillRestart',
  /** After each login, when the player's purchase counters are there. */
  MallDynDataReady = 'MallDynDataReady',
}

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<AppEvent, undefined> {}
}
