/** Keeps the shell's adapter for the operator's content. The adapter has no methods, and nothing reads it. */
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
