type Button = [label: string, press: () => void]

let standing: HTMLElement | null = null

/**
 * Words of the page itself, for when the app can't speak or lacks the files for it. One notice stands at a time, the
 * first. Gives what takes it away.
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
  // Otherwise the app feels the finger too.
  box.onpointerdown = (event) => event.stopPropagation()
  const landscape = document.getElementById('stage') ?? document.body
  landscape.append(box)
  standing = box
  return close
}

/** The page itself tells when the app is long in coming, since any file of the app may be what is missing. */
export const dropStartNotice = (): void => document.getElementById('slow')?.remove()
