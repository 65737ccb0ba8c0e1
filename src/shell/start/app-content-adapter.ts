/** An empty adapter for `AppContentProvider`, which never uses it. */
export class AppContentAdapter {}
