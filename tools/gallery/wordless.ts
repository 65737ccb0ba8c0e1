import { nodeOf } from '../../src/platform/dom/owners'
import { isInReach, pathOf } from '../../src/platform/ui/reach'

/** Gives an error for each button in reach that has no words for assistive tools. */
export function wordlessButtons(): string[] {
  const faults = [...document.querySelectorAll('#stage [role]')].flatMap((element) => {
    const node = nodeOf(element)
    if (!node || element.ariaLabel || element.textContent.trim() || !isInReach(node)) return []
    const names = pathOf(node).flatMap(({ name }) => name || [])
    return `"${names.slice(0, -2).reverse().join('.')}" shows no words: give it button: { label }`
  })
  return [...new Set(faults)]
}
