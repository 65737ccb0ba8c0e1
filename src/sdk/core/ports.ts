import type { ToviApi } from '../account/tovi-api'
import type { ToviUI } from '../account/tovi-ui'
import type { PermissionRow } from './sdk-types'
import type { ToviComponent } from './tovi-component'

/**
 * The parts of the SDK, which need each other. They find each other here when they run, so that no module has to load
 * another. `sdk/index.ts` fills the slots; tests fill them with stand-ins.
 */
export const sdk = {} as {
  api: (typeof ToviApi)['instance']
  ui: typeof ToviUI
  core: typeof ToviComponent
  /** The first-start consent screen. */
  compliance: {
    mountToRoot(
      flag: boolean,
      params: { permissions?: PermissionRow[] },
    ): Promise<{ addComplianceAgreedListener(agreed: () => void): void }>
  }
}
