/**
 * An empty adapter for `AppContentProvider`, which never calls the adapter. The app reads the operator's content
 * through `AppContentService`.
 */
export class AppContentAdapter {}
