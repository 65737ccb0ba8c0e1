import { reportError } from '../../../platform/base/errors'
import type { UiComponent } from '../../../platform/ui/component'
import type { ScreenClass } from '../screens'

/** The pages by the keys that the configuration's `userCenterLabels` use. `sdk/index.ts` fills them in. */
export const userPages: Partial<Record<string, ScreenClass<undefined>>> = {}

/**
 * Called when a page has been closed and the page below it is back. Not called when the whole user centre closes.
 * `isDone`: whether the player has done what the page was opened for.
 */
type OnReturn = (isDone: boolean) => void

/**
 * Opens and closes the pages of the user centre, which lie one above the other. After `close`, `instance` gives a new
 * navigator.
 */
export class UserNavigator {
  private static only: UserNavigator | null = null
  static get instance(): UserNavigator {
    UserNavigator.only ??= new UserNavigator()
    return UserNavigator.only
  }

  private readonly stack: { page: UiComponent; onReturn?: OnReturn }[] = []
  private isLocked = false

  async push(key: string, onReturn?: OnReturn): Promise<UiComponent> {
    if (this.isLocked) throw new Error('push locked')
    const type = userPages[key]
    if (!type) throw new Error(`no page ${key}`)
    this.isLocked = true
    try {
      const page = await type.mountToRoot(true, undefined)
      // If the user centre was closed while the page loaded, close the page too.
      if (UserNavigator.only !== this) page.dispose()
      else {
        const below = this.stack.at(-1)
        if (below) below.page.touchable = false
        this.stack.push({ page, onReturn })
      }
      return page
    } finally {
      this.isLocked = false
    }
  }

  /** Like `push`, but never throws: if the page can't be opened, the error is only logged. */
  open(key: string, onReturn?: OnReturn): void {
    if (this.isLocked) console.warn(`user centre: push locked, ${key} stays closed`)
    else this.push(key, onReturn).catch((error) => reportError(error, 'user centre'))
  }

  pop(isDone = false): void {
    const top = this.stack.pop()
    top?.page.dispose()
    const below = this.stack.at(-1)
    if (below) {
      below.page.touchable = true
      top?.onReturn?.(isDone)
    } else if (top) this.close()
  }

  close(): void {
    for (const { page } of this.stack.splice(0).reverse()) page.dispose()
    if (UserNavigator.only === this) UserNavigator.only = null
  }
}
