import { LogLevel } from './enums'

const write =
  (level: LogLevel, method: 'debug' | 'info' | 'warn' | 'error') =>
  (...values: unknown[]): void => {
    if (logger.logLevel <= level) console[method](...values)
  }

/** Writes to the console. Each message begins with the tag of the module that writes it, such as "[ServiceCenter]". */
export const logger = {
  logLevel: LogLevel.DEBUG as LogLevel,
  debug: write(LogLevel.DEBUG, 'debug'),
  info: write(LogLevel.INFO, 'info'),
  warn: write(LogLevel.WARN, 'warn'),
  error: write(LogLevel.ERROR, 'error'),
}
