/** The shell's part in the operator's content: so far nothing is asked of it. */
export class AppContentAdapter {}
