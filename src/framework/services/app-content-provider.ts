/** Keeps what the shell hands in for the content; it has no operations so far. */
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
