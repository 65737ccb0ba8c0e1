import type { ToviApi } from '../account/tovi-api'
import type { ToviUI } from '../account/tovi-ui'
import type { PermissionRow } from './sdk-types'
import type { ToviComponent } from './tovi-component'

/**
 * The parts of the SDK that need each other. They meet here, inside functions, so that none has to
 * load another one; `sdk/index.ts` fills the slots, and a test puts in its stand-ins.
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
