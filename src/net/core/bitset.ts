/** A fixed number of bits, all 0 at first. */
export class Bitset {
  private readonly bits: Uint8Array

  constructor(size: number) {
    if (!(size > 0)) throw new Error(`a bit set of ${size} bits`)
    this.bits = new Uint8Array(size)
  }

  /** Sets the bit at `index`, or all bits without `index`. Returns -1 if `index` lies outside the set. */
  set(index?: number): 0 | -1 {
    return this.write(1, index)
  }

  /** Clears the bit at `index`, or all bits without `index`. Returns -1 if `index` lies outside the set. */
  reset(index?: number): 0 | -1 {
    return this.write(0, index)
  }

  test(index: number): boolean {
    return this.bits[index] === 1
  }

  count(): number {
    return this.bits.reduce((sum, bit) => sum + bit, 0)
  }

  size(): number {
    return this.bits.length
  }

  any(): boolean {
    return this.bits.includes(1)
  }

  private write(value: 0 | 1, index?: number): 0 | -1 {
    if (index === undefined) this.bits.fill(value)
    else if (index in this.bits) this.bits[index] = value
    else return -1
    return 0
  }
}
