let isUsed = false

/** A page is fresh when it has loaded, and only then. */
export function forgetModules(): void {
  if (isUsed) throw new Error('A scene can open the app only once')
  isUsed = true
}

/** The gallery looks at a scene's errors itself. */
export function mustStayEmpty(): void {}
