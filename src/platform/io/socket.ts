/** A web socket for binary data, with the names that the browser uses. Events whose handler is null are ignored. */
export interface Socket {
  /** 0 connecting, 1 open, 2 closing, 3 closed. */
  readonly readyState: number
  onopen: (() => void) | null
  onmessage: ((data: Uint8Array) => void) | null
  onclose: ((code: number, reason: string) => void) | null
  onerror: (() => void) | null
  send(data: Uint8Array): void
  close(): void
}

export type SocketFactory = (url: string) => Socket

let factory: SocketFactory = (url) => {
  const inner = new WebSocket(url)
  inner.binaryType = 'arraybuffer'
  const socket: Socket = {
    get readyState() {
      return inner.readyState
    },
    onopen: null,
    onmessage: null,
    onclose: null,
    onerror: null,
    send: (data) => inner.send(data as Uint8Array<ArrayBuffer>),
    close: () => inner.close(),
  }
  inner.onopen = () => socket.onopen?.()
  inner.onmessage = (event) => {
    if (event.data instanceof ArrayBuffer) socket.onmessage?.(new Uint8Array(event.data))
  }
  inner.onclose = (event) => socket.onclose?.(event.code, event.reason)
  inner.onerror = () => socket.onerror?.()
  return socket
}

/** Replaces what `openSocket` calls. Tests pass a function that opens connections in memory. */
export function useSockets(next: SocketFactory): void {
  factory = next
}

/** Opens a connection to a server. Throws if the browser refuses the address. */
export const openSocket: SocketFactory = (url) => factory(url)
