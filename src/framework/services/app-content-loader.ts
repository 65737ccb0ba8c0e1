import { files } from '../../platform/engine/files'
import { withoutNulls } from '../../sdk/http/without-nulls'
import { define, ObjectUtils } from '../core/define'
import { logger } from '../core/logger'
import { ResLoader } from '../core/res-loader'
import {
  type ContentRecord,
  type ItemRecord,
  PopupSceneType,
  type PopupTreeEntry,
  type QuestRecord,
  type ReferralRecord,
  type RemoteParameter,
  type SigninRecord,
} from './app-content-types'
import type { MallItemRecord } from './mall-prototype'

const FILES_AT_ONCE = 4
const MALL_INSTANCES = 'mall/config/mall_instances.json'

/** The records of one content file, in the order of the file and by id. */
class RecordTable<T extends object> {
  list: T[] = []
  private byId = new Map<unknown, T>()

  constructor(private readonly idField: keyof T) {}

  fill(records: object[]): void {
    this.list = records as T[]
    this.byId = new Map(
      this.list
        .filter((record) => typeof record[this.idField] === 'number')
        .map((record) => [record[this.idField], record]),
    )
  }

  find(id: number): T | null {
    return this.byId.get(id) ?? null
  }
}

/** The files of the content folder, each with the function that takes its records. */
type ContentFiles = Record<string, (records: object[]) => void>

/** The operator's content, as read from the files of the content folder. */
export class AppContentLoader {
  readonly challenges = new RecordTable<ContentRecord>('id')
  readonly signins = new RecordTable<SigninRecord>('signin_class_id')
  readonly items = new RecordTable<ItemRecord>('id')
  readonly mallInstances = new RecordTable<ContentRecord>('id')
  readonly recharges = new RecordTable<ContentRecord>('id')
  readonly referrals = new RecordTable<ReferralRecord>('id')
  popupTrees: PopupTreeEntry[] = []
  remoteParameters: RemoteParameter[] = []
  /** The items of each of the operator's shops (mall instances), by the shop's id. */
  readonly mallItems = new Map<number, MallItemRecord[]>()
  /** The quests of each game, by the game's id. */
  readonly quests = new Map<number, QuestRecord[]>()

  /** Reads all files anew. A file that is missing or can't be read counts as empty. */
  async load(): Promise<void> {
    const contentFiles = this.contentFiles()
    for (const take of Object.values(contentFiles)) take([])
    this.mallItems.clear()
    await readAll(contentFiles)
    await readAll(this.mallInstanceFiles())
  }

  private contentFiles(): ContentFiles {
    const known: ContentFiles = {
      'activity/challenges.json': (records) => this.challenges.fill(records),
      'activity/signins.json': (records) => this.signins.fill(records),
      'items/items.json': (records) => this.items.fill(records),
      [MALL_INSTANCES]: (records) => this.mallInstances.fill(records),
      'popup_tree.json': (records) => {
        this.popupTrees = (records as PopupTreeEntry[]).filter(hasKnownScene)
      },
      'recharge/recharges.json': (records) => this.recharges.fill(records),
      'referral/referral.json': (records) => this.referrals.fill(records),
      'remote_config.json': (records) => {
        this.remoteParameters = (records as RemoteParameter[]).filter((each) => isText(each.parameter_name))
      },
    }
    for (const id of define.GameIds)
      known[`quests/quests_${id}.json`] = (records) => this.quests.set(Number(id), records as QuestRecord[])
    return known
  }

  private mallInstanceFiles(): ContentFiles {
    const instanceFiles: ContentFiles = {}
    for (const { id } of this.mallInstances.list)
      if (typeof id === 'number')
        instanceFiles[`mall/mall_instance_${id}.json`] = (records) => this.mallItems.set(id, records)
    return instanceFiles
  }
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

function hasKnownScene({ scene_code: scene }: PopupTreeEntry): boolean {
  const isKnown = Object.values(PopupSceneType).includes(scene)
  if (!isKnown) logger.warn('[App-AppContent] 策略树 scene_code 未识别，跳过: ', scene)
  return isKnown
}

/** The path of a file in the content folder. */
export function contentPath(name: string): string {
  const folder = define.AppContent || `${files.writablePath}appcontent`
  return `${folder.replace(/[\\/]+$/, '')}/${name}`.replaceAll('\\', '/')
}

/**
 * Whether the content has ever been downloaded to this device. Looks for one file only, because all files arrive
 * together.
 */
export const hasContent = (): boolean => files.exists(contentPath(MALL_INSTANCES))

async function readAll(contentFiles: ContentFiles): Promise<void> {
  const waiting = Object.entries(contentFiles)
  while (waiting.length > 0)
    await Promise.all(waiting.splice(0, FILES_AT_ONCE).map(async ([name, take]) => take(await readRecords(name))))
}

async function readRecords(name: string): Promise<object[]> {
  const path = contentPath(name)
  if (!/^https?:/.test(path) && !files.exists(path)) {
    logger.info('[App-AppContent] 原生模式文件不存在, 跳过: ', name)
    return []
  }
  try {
    const json = await ResLoader.instance.loadRemote(path, 'json')
    return Array.isArray(json) ? withoutNulls(json).filter(ObjectUtils.isPlainObject) : []
  } catch (error) {
    logger.warn('[App-AppContent] 原生模式加载失败: ', name, error)
    return []
  }
}
