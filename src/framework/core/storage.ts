import { storage as texts } from '../../platform/engine/storage'
import { logger } from './logger'

/** Values that the device remembers, by the names in `STGKEY`. */
export const storage = {
  /** The stored value, or the text itself where that isn't JSON; '' when there is none. */
  getItem<T = unknown>(key: string): T | '' {
    const text = texts.get(key) ?? ''
    try {
      return JSON.parse(text)
    } catch {
      return text as T | ''
    }
  },

  /** An absent value takes the key away. Where the device has no room left, the value is lost, not the caller's work. */
  setItem(key: string, value: unknown): void {
    try {
      if (value === undefined) texts.remove(key)
      else texts.set(key, JSON.stringify(value))
    } catch (error) {
      logger.error('[Storage] 写入失败: ', key, error)
    }
  },
}
