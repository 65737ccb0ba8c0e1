/** The shell's own events on the bus. */
export enum AppEvent {
  WillRestart = 'WillRestart',
  /** The player's counters for mall items have been loaded, or have changed. */
  MallDynDataReady = 'MallDynDataReady',
}

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<AppEvent, undefined> {}
}
