/** Keeps the adapter that the shell registers for the operator's content. The app doesn't use the adapter. */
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
