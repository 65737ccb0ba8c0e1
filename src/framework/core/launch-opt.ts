import { TOVI } from '../../sdk/core/service'

/**
 * The query of the link that opened the app. Call `discard` after you have used the query, so that no other code uses
 * the query again.
 */
export class LaunchOpt {
  valid = false
  query: Record<string, string> | null = null

  fill(): void {
    const { query } = TOVI.Service.instance().getLaunchOptions()
    this.valid = Object.keys(query).length > 0
    if (this.valid) this.query = query
  }

  discard(): void {
    this.valid = false
    this.query = null
  }
}
