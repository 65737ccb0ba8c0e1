import { appendFileSync } from 'node:fs'

/** The seeds that a test runs with: a few, or as many as `npm run worlds` asks for. */
export function seeds(usual: number): number[] {
  const [first = 1, count = usual] = process.env.WORLD_SEEDS?.split('+').map(Number) ?? []
  return Array.from({ length: count }, (_, index) => first + index)
}

/** Reports what a world has been through. `npm run worlds` adds the counts up and prints them. */
export function report(counts: Record<string, number>): void {
  const file = process.env.WORLD_REPORT
  if (file) appendFileSync(file, `${JSON.stringify(counts)}\n`)
}
