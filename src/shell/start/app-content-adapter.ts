/**
 * Empty, because the app reads the operator's content through `AppContentService`. `AppContentProvider` has a place for
 * an adapter, but never calls the adapter.
 */
export class AppContentAdapter {}
