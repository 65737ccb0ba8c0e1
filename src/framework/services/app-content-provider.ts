/**
 * Lets other code plug in an adapter to the operator's content. The app itself needs no adapter, because
 * `AppContentService` reads the content.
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
