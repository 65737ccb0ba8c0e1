import type { User } from '../users'

const SIZE = 2

/** Two users who want to be partners at a table. */
export class Team {
  readonly size = SIZE
  readonly members = new Map<number, User>()
  /** Ids of the members who have said in the room that they are ready for the next hand. */
  readonly readyToPlay = new Set<number>()
  roomId = 0

  constructor(
    readonly id: string,
    readonly captainId: number,
    readonly inviteCode: number,
  ) {}

  get isFull(): boolean {
    return this.members.size >= SIZE
  }

  leave(userId: number): boolean {
    this.readyToPlay.delete(userId)
    return this.members.delete(userId)
  }
}

export class Teams {
  private readonly teams = new Map<string, Team>()

  constructor(private readonly random: () => number) {}

  create(captain: User): Team {
    let code: number
    do code = 100000 + Math.floor(this.random() * 900000)
    while (this.teams.has(`T${code}`))
    const team = new Team(`T${code}`, captain.id, code)
    team.members.set(captain.id, captain)
    this.teams.set(team.id, team)
    return team
  }

  find(id: string): Team | null {
    return this.teams.get(id) ?? null
  }

  of(userId: number): Team | null {
    return [...this.teams.values()].find((team) => team.members.has(userId)) ?? null
  }

  dismiss(team: Team): void {
    this.teams.delete(team.id)
  }
}
