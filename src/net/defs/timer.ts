/** A countdown, in whatever unit its caller uses. */
export class TimeTracker {
  constructor(public i_expiryTime: number) {}

  update(elapsed: number): void {
    this.i_expiryTime -= elapsed
  }

  passed(): boolean {
    return this.i_expiryTime <= 0
  }

  reset(value: number): void {
    this.i_expiryTime = value
  }

  getExpiry(): number {
    return this.i_expiryTime
  }
}

/** A countdown that has already run out when it is created. `reset` starts the countdown. */
export class TimeTrackerSmall extends TimeTracker {
  constructor(expiry = 0) {
    super(expiry)
  }
}

export const Timer = { TimeTracker, TimeTrackerSmall }
