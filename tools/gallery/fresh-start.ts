let isUsed = false

/**
 * Stands in for the tests' function, which loads all modules again. A page can't do that, so it can open the app only
 * once.
 */
export function forgetModules(): void {
  if (isUsed) throw new Error('A scene can open the app only once')
  isUsed = true
}

/** Does nothing, because the gallery shows a scene's errors itself. */
export function mustStayEmpty(): void {}
