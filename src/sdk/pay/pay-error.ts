/** A payment that went wrong, with the text that the player reads. */
export class PayError extends Error {
  constructor(
    readonly code: number,
    readonly msg: string,
  ) {
    super(msg)
  }
}
