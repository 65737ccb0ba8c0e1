/**
 * Compares two secrets. The comparison takes equally long wherever the secrets differ, so nobody can find out a secret
 * by measuring the time.
 */
export function isSame(a: string, b: string): boolean {
  let difference = a.length ^ b.length
  for (let i = 0; i < a.length; i++) difference |= a.charCodeAt(i) ^ b.charCodeAt(i)
  return difference === 0
}
