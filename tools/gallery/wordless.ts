import { nodeOf } from '../../src/platform/dom/owners'
import { isInReach, pathOf } from '../../src/platform/ui/reach'

/** Complains of the buttons in reach that assistive tools have no words for. */
export function wordlessButtons(): string[] {
  const faults = [...document.querySelectorAll('#stage [role]')].flatMap((element) => {
    const node = nodeOf(element)
    if (!node || element.ariaLabel || element.textContent.trim() || !isInReach(node)) return []
    const names = pathOf(node).flatMap(({ name }) => name || [])
    return `"${names.slice(0, -2).reverse().join('.')}" shows no words: give it button: { label }`
  })
  return [...new Set(faults)]
}
