import { reportError } from '../base/errors'

/** A file as the device stores it. `sum` is the checksum of `bytes`, by which damage is noticed. */
export interface StoredFile {
  bytes: Uint8Array
  sum: number
}

/** Where the device keeps the files between two runs. */
export interface FileStore {
  load(): Promise<[path: string, file: StoredFile][]>
  put(path: string, file: StoredFile): Promise<void>
  remove(path: string): Promise<void>
}

const mimeTypes: Record<string, string> = {
  svg: 'image/svg+xml',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
}

/**
 * The app's files, held in memory and saved to the device in the background. Methods that fail return null or false.
 * - The app can write only below `writablePath`.
 * - Paths that begin with "@assets/" or "data/" name files packaged with the app.
 * - Any other path without a slash at its beginning is looked up in `searchPaths` first, then among the packaged files.
 */
export class Files {
  readonly writablePath = '/files/'
  /** Folders with a slash at their end, looked through in this order. */
  searchPaths: string[] = []

  private readonly content = new Map<string, Uint8Array>()
  private readonly folders = new Set<string>([''])
  private readonly packagedFiles = new Map<string, Uint8Array>()
  private store: FileStore | null = null
  private readonly unsavedFiles = new Set<string>()
  private saving: Promise<void> | null = null
  /** Whether the device couldn't load its files or save one. Also true while they load. */
  private hasLost = false

  /**
   * Loads the files from `store`, where the device has kept them, and saves all later changes to `store`. A damaged
   * file is moved to the folder "damaged" and reported.
   */
  async open(store: FileStore): Promise<void> {
    this.store = store
    this.hasLost = true
    const kept = await store.load()
    this.hasLost = false
    for (const [path, file] of kept) {
      if (checksum(file.bytes) === file.sum) this.put(path, file.bytes)
      else {
        reportError(new Error(`stored file "${path}" is damaged`), 'files')
        this.write(`damaged/${path}`, file.bytes)
        this.changed(path)
      }
    }
  }

  /** Waits until everything written so far is saved. False if the device keeps no files, or couldn't load or save one. */
  async saved(): Promise<boolean> {
    await this.saving
    return this.store !== null && !this.hasLost
  }

  /** Adds a file that is packaged with the app. Returns the path by which it can be read. */
  addPackaged(path: string, text: string): string {
    this.packagedFiles.set(path, new TextEncoder().encode(text))
    return `@assets/${path}`
  }

  exists(path: string): boolean {
    const key = this.locate(path)
    return this.readBytes(path) !== null || (key !== null && this.folders.has(key))
  }

  readBytes(path: string): Uint8Array | null {
    const placed = this.readPlaced(path)
    if (placed !== undefined) return placed
    return this.readUpdated(path) ?? this.packagedFiles.get(path) ?? null
  }

  /** The version of a packaged file that a hot update has brought; null if none of the `searchPaths` has one. */
  readUpdated(path: string): Uint8Array | null {
    for (const folder of this.searchPaths) {
      const found = this.readPlaced(folder + path)
      if (found) return found
    }
    return null
  }

  readText(path: string): string | null {
    const bytes = this.readBytes(path)
    return bytes && new TextDecoder().decode(bytes)
  }

  /** The file's size in bytes; 0 if the file doesn't exist. */
  size(path: string): number {
    return this.readBytes(path)?.length ?? 0
  }

  writeText(path: string, text: string): boolean {
    return this.writeBytes(path, new TextEncoder().encode(text))
  }

  /** Replaces the file; missing folders are made. */
  writeBytes(path: string, bytes: Uint8Array): boolean {
    const key = this.locate(path)
    return key !== null && this.write(key, bytes)
  }

  appendBytes(path: string, bytes: Uint8Array): boolean {
    const before = this.readBytes(path) ?? new Uint8Array()
    const all = new Uint8Array(before.length + bytes.length)
    all.set(before)
    all.set(bytes, before.length)
    return this.writeBytes(path, all)
  }

  /** Moves a file or a whole folder to another path. Files that are already there are replaced. */
  rename(from: string, to: string): boolean {
    const source = this.locate(from)
    const target = this.locate(to)
    if (!source || !target || source === target || target.startsWith(`${source}/`)) return false
    const bytes = this.content.get(source)
    if (bytes) {
      if (!this.write(target, bytes)) return false
      return this.remove(from)
    }
    if (!this.folders.has(source) || !this.makeDir(to)) return false
    for (const key of this.below(source)) this.write(target + key.slice(source.length), this.content.get(key)!)
    return this.removeDir(from)
  }

  remove(path: string): boolean {
    const key = this.locate(path)
    if (key === null || !this.content.delete(key)) return false
    this.changed(key)
    return true
  }

  makeDir(path: string): boolean {
    const key = this.locate(path)
    return key !== null && !this.content.has(key) && this.addFolders(`${key}/`)
  }

  /** Removes the folder with everything in it. */
  removeDir(path: string): boolean {
    const key = this.locate(path)
    if (key === null || !this.folders.has(key)) return false
    for (const file of this.below(key)) this.remove(this.writablePath + file)
    for (const folder of [...this.folders])
      if (folder && (folder === key || folder.startsWith(key && `${key}/`))) this.folders.delete(folder)
    return true
  }

  /** The paths of all files in the folder and below it. */
  list(path: string): string[] {
    const key = this.locate(path)
    return key === null ? [] : this.below(key).map((file) => this.writablePath + file)
  }

  /** The file's content as a data URL, for showing a picture; "" if there is no such file. */
  dataUrl(path: string): string {
    const bytes = this.readBytes(path)
    if (!bytes) return ''
    let binary = ''
    for (const byte of bytes) binary += String.fromCharCode(byte)
    return `data:${mimeTypes[path.replace(/^.*\./, '')] ?? 'application/octet-stream'};base64,${btoa(binary)}`
  }

  /** The path within the writable folder; null if the path leads elsewhere. */
  private locate(path: string): string | null {
    const parts = path.replaceAll('\\', '/').split('/')
    if (parts[0] !== '' || parts[1] !== 'files' || parts.includes('..')) return null
    return parts
      .slice(2)
      .filter((part) => part && part !== '.')
      .join('/')
  }

  /**
   * Reads a file whose path says where the file is: among the packaged files or in the writable folder. Null if the
   * file doesn't exist. Undefined if the path says neither, so that the file must be looked up in `searchPaths`.
   */
  private readPlaced(path: string): Uint8Array | null | undefined {
    const [, inPackage] = /^(?:@assets|data)\/(.*)$/.exec(path) ?? []
    if (inPackage !== undefined) return this.packagedFiles.get(inPackage) ?? null
    if (!/^[\\/]/.test(path)) return undefined
    const key = this.locate(path)
    return key === null ? null : (this.content.get(key) ?? null)
  }

  private write(key: string, bytes: Uint8Array): boolean {
    if (!this.put(key, bytes)) return false
    this.changed(key)
    return true
  }

  private put(key: string, bytes: Uint8Array): boolean {
    if (this.folders.has(key) || !this.addFolders(key)) return false
    this.content.set(key, bytes)
    return true
  }

  /**
   * Makes the folders that lead to the path. False if there is already a file with the name of one of these folders.
   */
  private addFolders(key: string): boolean {
    const folders = [...key.matchAll(/\//g)].map((slash) => key.slice(0, slash.index))
    if (folders.some((folder) => this.content.has(folder))) return false
    for (const folder of folders) this.folders.add(folder)
    return true
  }

  private below(folder: string): string[] {
    return [...this.content.keys()].filter((key) => !folder || key.startsWith(`${folder}/`)).sort()
  }

  private changed(key: string): void {
    if (!this.store) return
    // Moves the file to the end of `unsavedFiles`, which are saved in their order. So a manifest, which is written
    // last, is never saved before the files that it lists.
    this.unsavedFiles.delete(key)
    this.unsavedFiles.add(key)
    this.saving ??= this.save(this.store)
  }

  private async save(store: FileStore): Promise<void> {
    // Waits a moment. If a file is written in several pieces in one go, all pieces are then saved together.
    await Promise.resolve()
    for (const key of this.unsavedFiles) {
      this.unsavedFiles.delete(key)
      const bytes = this.content.get(key)
      try {
        await (bytes ? store.put(key, { bytes, sum: checksum(bytes) }) : store.remove(key))
      } catch (error) {
        this.hasLost = true
        reportError(error, `saving file "${key}"`)
      }
    }
    this.saving = null
  }
}

/** An FNV-1a checksum. It is quick to compute, and almost any damage changes the checksum. */
export function checksum(bytes: Uint8Array): number {
  let sum = 0x811c9dc5
  for (const byte of bytes) sum = Math.imul(sum ^ byte, 0x01000193)
  return sum >>> 0
}

export const files = new Files()
