import { VQHotUpdateName, VQHotUpdateVersion } from './vq-hot-update-defs'

const PREFIX = `[${VQHotUpdateName} ${VQHotUpdateVersion}]`

const plain = (part: unknown) => (typeof part === 'object' && !(part instanceof Error) ? JSON.stringify(part) : part)

type Level = 'log' | 'debug' | 'info' | 'warn' | 'error'

const writer =
  (level: Level) =>
  (...parts: unknown[]): void => {
    if (vqLogger.enable) console[level](PREFIX, ...parts.map(plain))
  }

/** Logs nothing until `enable` is set. */
export const vqLogger = {
  enable: false,
  log: writer('log'),
  debug: writer('debug'),
  info: writer('info'),
  warn: writer('warn'),
  error: writer('error'),
  time(label: string): void {
    if (vqLogger.enable) console.time(`${PREFIX} ${label}`)
  },
  timeEnd(label: string): void {
    if (vqLogger.enable) console.timeEnd(`${PREFIX} ${label}`)
  },
}
