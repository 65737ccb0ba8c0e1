/**
 * Small helpers that write straight into elements the page must already have: sections go into
 * `nav`, errors into `#faults`. A link replaces the whole query, so following it loads the page
 * again with the new choice.
 */
export const element = (selector: string): HTMLElement => document.querySelector<HTMLElement>(selector)!

export function addLink(parent: Element, words: string, query: Record<string, string>, isCurrent: boolean): void {
  const link = document.createElement('a')
  link.href = `?${new URLSearchParams(query)}`
  link.textContent = words
  if (isCurrent) link.ariaCurrent = 'true'
  parent.append(link)
}

export function addSection(words: string, isOpen: boolean): Element {
  const section = document.createElement('details')
  const title = document.createElement('summary')
  section.open = isOpen
  title.textContent = words
  section.append(title)
  element('nav').append(section)
  return section
}

export function showFaults(faults: readonly string[]): void {
  // Replaces the errors shown before, so an empty list clears them.
  element('#faults').textContent = faults.join('\n')
}
