/** Registered at `AppContentProvider`, which calls no methods of its adapter. So this class is empty. */
export class AppContentAdapter {}
