/** What a running transfer reports: `start`, then pieces, then `end`. `fail` may come instead of any of them. */
export interface TransferEvents {
  /** `from`: the byte of the file at which the first piece begins. 0 if the server doesn't send parts of files. */
  start(from: number): void
  piece(bytes: Uint8Array): void
  end(): void
  /** `status` is the HTTP status, 0 if there was no answer. */
  fail(message: string, status: number): void
}

/** Fetches a file from the byte `from` on. Returns a function that stops the transfer and all its reports. */
export type Transfer = (url: string, from: number, events: TransferEvents) => () => void

let source: Transfer = () => {
  throw new Error('no way to the web')
}

export function useTransfer(next: Transfer): void {
  source = next
}

export const transfer: Transfer = (url, from, events) => source(url, from, events)

export function fetchBytes(url: string): Promise<Uint8Array> {
  return new Promise((done, failed) => {
    const pieces: Uint8Array[] = []
    transfer(url, 0, {
      start() {},
      piece: (bytes) => pieces.push(bytes),
      end: () => done(joined(pieces)),
      fail: (message) => failed(new Error(`${url}: ${message}`)),
    })
  })
}

export function joined(pieces: readonly Uint8Array[]): Uint8Array {
  const all = new Uint8Array(pieces.reduce((size, piece) => size + piece.length, 0))
  let at = 0
  for (const piece of pieces) {
    all.set(piece, at)
    at += piece.length
  }
  return all
}
