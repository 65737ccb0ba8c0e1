import { clock } from '../base/clock'
import { md5Hex } from '../io/digest'
import { Downloader, type DownloadTask } from './downloader'
import { files } from './files'
import { fetchBytes } from './transfer'

export interface Manifest {
  version: string
  /** Each file is downloaded from this address followed by the file's path. */
  packageUrl: string
  remoteManifestUrl: string
  remoteVersionUrl?: string
  /** The size in bytes and the MD5 sum of each file, by its path within the folder. */
  assets: Record<string, { size: number; md5: string }>
}

export const ASSETS_EVENT = {
  ERROR_NO_LOCAL_MANIFEST: 0,
  ERROR_DOWNLOAD_MANIFEST: 1,
  ERROR_PARSE_MANIFEST: 2,
  ALREADY_UP_TO_DATE: 3,
  NEW_VERSION_FOUND: 4,
  UPDATE_PROGRESSION: 5,
  ASSET_UPDATED: 6,
  ERROR_UPDATING: 7,
  UPDATE_FINISHED: 8,
  UPDATE_FAILED: 9,
  ERROR_DECOMPRESS: 10,
} as const

export interface AssetsEvent {
  code: number
  message: string
  assetId: string
}

const AT_ONCE = 8

/**
 * Keeps a folder at the version that a server publishes in a manifest. New files are first downloaded into a second
 * folder. When all files are there and undamaged, they are moved into the first folder, and the new manifest is saved.
 */
export class AssetsManager {
  onEvent: ((event: AssetsEvent) => void) | null = null
  /** Above 0 when the first version is the newer one. */
  compareVersions: (a: string, b: string) => number = (a, b) => a.localeCompare(b, 'en', { numeric: true })

  private readonly folder: string
  private readonly waitingRoom: string
  private local: Manifest | null = null
  private remote: Manifest | null = null
  private total = 0
  private received = 0
  private busy = false

  constructor(
    private readonly manifestPath: string,
    storagePath: string,
  ) {
    this.folder = storagePath.replace(/[\\/]+$/, '')
    this.waitingRoom = `${this.folder}_temp`
  }

  get totalBytes(): number {
    return this.total
  }
  get downloadedBytes(): number {
    return this.received
  }

  /** Looks for a newer version on the server. The result comes as an event, after the function has returned. */
  checkUpdate(): void {
    if (this.busy) return
    this.busy = true
    clock.setTimeout(() => void this.check(), 0)
  }

  /** Downloads the version that `checkUpdate` has found. */
  update(): void {
    const { remote } = this
    if (this.busy || !remote) return
    this.busy = true
    const queue = this.missing(remote)
    const downloader = new Downloader()
    let running = 0
    let failed = false
    const next = () => {
      while (running < AT_ONCE && queue.length > 0) {
        const key = queue.shift()!
        running++
        downloader.download(`${remote.packageUrl.replace(/\/+$/, '')}/${key}`, `${this.waitingRoom}/${key}`, key)
      }
      if (running === 0) this.finish(remote, failed)
    }
    const done = (task: DownloadTask, problem: string) => {
      running--
      failed ||= problem !== ''
      if (problem) this.tell(ASSETS_EVENT.ERROR_UPDATING, problem, task.identifier)
      else this.tell(ASSETS_EVENT.ASSET_UPDATED, '', task.identifier)
      next()
    }
    downloader.onProgress = (task, bytes) => {
      this.received += bytes
      this.tell(ASSETS_EVENT.UPDATE_PROGRESSION, '', task.identifier)
    }
    downloader.onError = (task, message) => done(task, message)
    downloader.onSuccess = (task) => {
      const whole = this.isWhole(task.storagePath, remote.assets[task.identifier]!)
      if (!whole) files.remove(task.storagePath)
      done(task, whole ? '' : 'the file differs from its manifest')
    }
    next()
  }

  private async check(): Promise<void> {
    const answer = (code: number, message = '') => {
      this.busy = false
      this.tell(code, message)
    }
    this.remote = null
    this.local = parseManifest(files.readText(this.manifestPath), {})
    if (!this.local) return answer(ASSETS_EVENT.ERROR_NO_LOCAL_MANIFEST, `no manifest at ${this.manifestPath}`)
    let text: string
    try {
      text = new TextDecoder().decode(await fetchBytes(this.local.remoteManifestUrl))
    } catch (error) {
      return answer(ASSETS_EVENT.ERROR_DOWNLOAD_MANIFEST, String(error))
    }
    const remote = parseManifest(text)
    if (!remote) return answer(ASSETS_EVENT.ERROR_PARSE_MANIFEST, 'the manifest is damaged')
    const order = this.compareVersions(this.local.version, remote.version)
    const missing = this.missing(remote)
    // An update is also due if the version is the same but files are missing or damaged.
    if (order > 0 || (order === 0 && missing.length === 0)) return answer(ASSETS_EVENT.ALREADY_UP_TO_DATE)
    this.remote = remote
    this.total = missing.reduce((sum, key) => sum + remote.assets[key]!.size, 0)
    this.received = missing.reduce((sum, key) => sum + files.size(`${this.waitingRoom}/${key}.tmp`), 0)
    answer(ASSETS_EVENT.NEW_VERSION_FOUND)
  }

  /** The paths of the manifest's files that must still be downloaded, because they are missing or damaged. */
  private missing(remote: Manifest): string[] {
    return Object.keys(remote.assets).filter((key) => {
      const wanted = remote.assets[key]!
      return ![this.folder, this.waitingRoom].some((place) => this.isWhole(`${place}/${key}`, wanted))
    })
  }

  private isWhole(path: string, wanted: { size: number; md5: string }): boolean {
    const bytes = files.readBytes(path)
    return bytes?.length === wanted.size && md5Hex(bytes) === wanted.md5.toLowerCase()
  }

  private finish(remote: Manifest, failed: boolean): void {
    this.busy = false
    const updated = !failed && this.moveIn(remote)
    if (updated) this.remote = null
    this.tell(updated ? ASSETS_EVENT.UPDATE_FINISHED : ASSETS_EVENT.UPDATE_FAILED, '')
  }

  private moveIn(remote: Manifest): boolean {
    for (const path of files.list(this.waitingRoom)) {
      const key = path.slice(this.waitingRoom.length + 1)
      const wanted = Object.hasOwn(remote.assets, key) && remote.assets[key]
      if (wanted && this.isWhole(path, wanted) && !files.rename(path, `${this.folder}/${key}`)) return false
    }
    files.removeDir(this.waitingRoom)
    for (const key of Object.keys(this.local?.assets ?? {}))
      if (!Object.hasOwn(remote.assets, key)) files.remove(`${this.folder}/${key}`)
    return files.writeText(`${this.folder}/project.manifest`, JSON.stringify(remote))
  }

  private tell(code: number, message: string, assetId = ''): void {
    this.onEvent?.({ code, message, assetId })
  }
}

/**
 * Reads a manifest. Null if the text is no manifest or names files outside the folder.
 *
 * `unlisted` replaces a missing list of files. Only the local manifest may lack its list. A server's manifest without a
 * list is refused, because an empty list would delete all files of the folder.
 */
function parseManifest(text: string | null, unlisted?: Manifest['assets']): Manifest | null {
  try {
    const found = JSON.parse(text ?? '') as Partial<Manifest> | null
    const assets = found?.assets ?? unlisted
    if (!assets) return null
    const isValid = Object.entries(assets).every(
      ([key, file]) => staysInside(key) && typeof file?.size === 'number' && typeof file.md5 === 'string',
    )
    if (!found || !isValid) return null
    return { ...found, version: found.version ?? '', packageUrl: found.packageUrl ?? '', assets } as Manifest
  } catch {
    return null
  }
}

const staysInside = (key: string) =>
  key !== 'project.manifest' &&
  !/^$|\\|:/.test(key) &&
  key.split('/').every((part) => part && part !== '..' && part !== '.')
