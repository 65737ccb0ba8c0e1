export const NONE = 0
export const DOUBLE = 1
export const SUPER = 2

/** Which players have doubled their stake. In rooms without doubling nobody is asked, and all factors are 1. */
export class Doubling {
  readonly choices: (number | null)[] = [null, null, null, null]

  /** Returns false when the player has chosen before. */
  choose(chair: number, choice: number): boolean {
    if (this.choices[chair] !== null) return false
    this.choices[chair] = choice
    return true
  }

  get isOver(): boolean {
    return !this.choices.includes(null)
  }

  get factors(): number[] {
    return this.choices.map((choice) => (choice ? 2 * choice : 1))
  }
}
