export const NONE = 0
export const DOUBLE = 1
export const SUPER = 2

/** Who plays for more. Without doubling nobody is asked, and everybody counts once. */
export class Doubling {
  readonly choices: (number | null)[] = [null, null, null, null]

  /** False for who has chosen before. */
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
