import type { GameUser } from './game-user'
import type { MatchInstance } from './match-instance'

/** A team in a match. This client doesn't tell teams apart: all have the id 0 and no data. */
export class MatchGameTeam {
  // biome-ignore lint/complexity/noUselessConstructor: the parameters tell callers what to pass
  constructor(_id: number, _instance: MatchInstance) {}

  getId(): number {
    return 0
  }

  hasMatchFlag(_flags: number): boolean {
    return true
  }

  addMatcher(_user: GameUser): void {}
  removeMatcher(_user: GameUser): void {}
  updateField(_record: unknown): void {}
  clearUpdateMask(): void {}
}

/** One user's participation in a challenge match. This client doesn't tell participations apart: all have the id 0. */
export class MatchObject {
  user: GameUser | null = null

  // biome-ignore lint/complexity/noUselessConstructor: the parameters tell callers what to pass
  constructor(_id: number, _instance: MatchInstance) {}

  getId(): number {
    return 0
  }

  updateField(_record: unknown): void {}
  clearUpdateMask(): void {}
}
