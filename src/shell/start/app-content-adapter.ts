/** Registered with `AppContentProvider`, which asks nothing of it. */
export class AppContentAdapter {}
