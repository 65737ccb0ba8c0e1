import { files } from '../../platform/engine/files'
import { md5Hex } from '../../platform/io/digest'
import type { ProjectManifestAssetUpdateState } from './vq-hot-update-defs'

export interface ManifestAsset {
  size: number
  md5: string
  /** Set only for new files in a partial manifest, the list of files of an unfinished update. */
  state?: ProjectManifestAssetUpdateState
}

export interface ProjectManifest {
  version: string
  /** The files by their path in the app package. */
  assets: Record<string, ManifestAsset>
}

export function parseRecord(text: string | null): Record<string, unknown> | null {
  try {
    const found: unknown = JSON.parse(text ?? '')
    return typeof found === 'object' && !Array.isArray(found) ? (found as Record<string, unknown> | null) : null
  } catch {
    return null
  }
}

/**
 * Reads a manifest. Returns null if the text isn't a manifest, or if the manifest names files outside the update's
 * folder.
 */
export function parseManifest(text: string | null): ProjectManifest | null {
  const found = parseRecord(text) as Partial<ProjectManifest> | null
  const assets = found?.assets ?? {}
  const isSound = Object.entries(assets).every(
    ([key, asset]) => staysInside(key) && typeof asset?.size === 'number' && typeof asset.md5 === 'string',
  )
  return found && isSound ? { ...found, version: String(found.version ?? ''), assets } : null
}

const staysInside = (key: string) =>
  !/^$|\\|:/.test(key) && key.split('/').every((part) => part && part !== '..' && part !== '.')

export const isNew = (asset: ManifestAsset, local: ProjectManifest | null, key: string): boolean => {
  const own = local?.assets[key]
  return own?.size !== asset.size || own.md5 !== asset.md5
}

export function isWhole(path: string, { size, md5 }: ManifestAsset): boolean {
  const bytes = files.readBytes(path)
  return bytes?.length === size && md5Hex(bytes) === md5.toLowerCase()
}

/**
 * Moves the files of a finished download to their final folder, and deletes files there that the new manifest lacks.
 * The manifest is moved last, because its presence says that all other files are complete.
 */
export function moveIn(from: string, to: string, manifestName: string): boolean {
  const manifest = `${from}/${manifestName}`
  const assetsIn = (folder: string) => parseManifest(files.readText(`${folder}/${manifestName}`))?.assets ?? {}
  const wanted = assetsIn(from)
  for (const key of Object.keys(assetsIn(to))) if (!Object.hasOwn(wanted, key)) files.remove(`${to}/${key}`)
  const others = files.list(from).filter((path) => path !== manifest)
  const isMoved = [...others, manifest].every((path) => files.rename(path, to + path.slice(from.length)))
  if (isMoved) files.removeDir(from)
  return isMoved
}
