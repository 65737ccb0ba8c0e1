/**
 * An optional place for an adapter to the operator's content. The app doesn't need the adapter, because
 * `AppContentService` reads the content itself.
 */
export class AppContentProvider {
  private static _instance: AppContentProvider | undefined
  adapter: object | null = null

  static get instance(): AppContentProvider {
    AppContentProvider._instance ??= new AppContentProvider()
    return AppContentProvider._instance
  }

  registAdapter(adapter: object): void {
    this.adapter = adapter
  }
}
