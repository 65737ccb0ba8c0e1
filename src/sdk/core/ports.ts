import type { ToviApi } from '../account/tovi-api'
import type { ToviUI } from '../account/tovi-ui'
import type { PermissionRow } from './sdk-types'
import type { ToviComponent } from './tovi-component'

/**
 * The parts of the SDK. The parts call each other through this object, so that their modules don't have to import each
 * other. `sdk/index.ts` fills the object; tests fill it with stand-ins.
 */
export const sdk = {} as {
  api: (typeof ToviApi)['instance']
  ui: typeof ToviUI
  core: typeof ToviComponent
  /** The screen on which a new player agrees to the terms. */
  compliance: {
    mountToRoot(
      flag: boolean,
      params: { permissions?: PermissionRow[] },
    ): Promise<{ addComplianceAgreedListener(agreed: () => void): void }>
  }
}
