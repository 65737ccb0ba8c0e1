type Button = [label: string, press: () => void]

let standing: HTMLElement | null = null

/**
 * Shows a text and buttons in the page itself, so that the player sees them even if the app can't show anything. Does
 * nothing if the page already shows a notice. Returns a function that removes the notice.
 */
export function showNotice(text: string, buttons: Button[], look = 'notice'): () => void {
  if (standing) return () => {}
  dropStartNotice()
  const box = document.createElement('main')
  const close = () => {
    box.remove()
    if (standing === box) standing = null
  }
  box.className = look
  box.append(
    text,
    ...buttons.map(([label, press]) => {
      const button = document.createElement('button')
      button.textContent = label
      button.onclick = () => {
        close()
        press()
      }
      return button
    }),
  )
  // Keeps touches on the notice from the app behind it.
  box.onpointerdown = (event) => event.stopPropagation()
  const landscape = document.getElementById('stage') ?? document.body
  landscape.append(box)
  standing = box
  return close
}

/** Removes the notice in `index.html`, which appears by itself when the app takes long to load. */
export const dropStartNotice = (): void => document.getElementById('slow')?.remove()
