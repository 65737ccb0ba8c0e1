import { ReplayByteArchive } from '../../framework/services/replay-byte-archive'
import { dateText } from '../../sdk/http/calendar'
import { type FileInfo, type ReplayData, type ReplayMessage, RGF, type RgfHeader } from './replay-data'
import { ReplayDurable } from './replay-durable'
import { ReplayParseClient } from './replay-parse-client'
import { recordCycleSnapshots, recordStepSnapshots } from './snapshots'

/** Records beyond this number are not read. */
const MOST_RECORDS = 100000
/**
 * A recording with more messages than this is refused, because no hand is so long. The longest possible hand has 542
 * messages: each play is a single card with a new multiplier, and three passes follow.
 */
const MOST_MESSAGES = 1000

const timeOf = (stamp: number) => dateText(stamp * 1000)

const parseRgfHeader = (reader: ReplayByteArchive): RgfHeader => ({
  magic: reader.readStringData(16),
  headerSize: reader.readUint32(),
  version: reader.readUint16(),
  uuid: reader.readStringData(34),
  opt: reader.readUint32(),
  crc32: reader.readUint32(),
  gameVer: reader.readUint16(),
  reserved: reader.readUint16(),
})

function parseFileInfo(reader: ReplayByteArchive): FileInfo {
  const info = {
    gameId: reader.readUint32(),
    roomId: reader.readUint32(),
    roomName: reader.readString(),
    scoreType: reader.readUint8(),
    tableId: reader.readUint16(),
    chairCount: reader.readUint16(),
    playerCount: reader.readUint16(),
    beginStamp: reader.readInt64(),
    endStamp: reader.readInt64(),
    mychairId: reader.readUint16(),
    currentRound: reader.readUint32(),
  }
  return { ...info, beginTime: timeOf(info.beginStamp), endTime: timeOf(info.endStamp) }
}

function parseGameMsgs(reader: ReplayByteArchive, client: ReplayParseClient): ReplayMessage[] {
  const messages: ReplayMessage[] = []
  for (let count = 0; count < MOST_RECORDS; count++) {
    const length = reader.readUint16()
    if (length === 0) break
    const record = new ReplayByteArchive(reader.readArray(length))
    record.readInt32()
    const message = client.decode(record.readUint16(), record)
    if (message && messages.push(message) > MOST_MESSAGES) throw new RangeError('longer than any hand')
  }
  return messages
}

/** Whether the file is a recording, but not of the version that our servers write. */
export function isOfAnotherVersion(bytes: Uint8Array): boolean {
  if (bytes.length < RGF.headerSize) return false
  const { magic, version } = parseRgfHeader(new ReplayByteArchive(bytes))
  return magic === RGF.magic && version !== RGF.version
}

/**
 * Reads the file of a recording, to be shown from the seat of player `mainUid`. Throws if the file names an impossible
 * seat or card. Other damage isn't noticed, because the checksum in the header isn't compared.
 */
export class ReplayParseRgf {
  readonly replayData: ReplayData

  constructor(bytes: Uint8Array, mainUid?: number) {
    const reader = new ReplayByteArchive(bytes)
    const rgfHeader = parseRgfHeader(reader)
    const fileInfo = parseFileInfo(reader)
    const durable = new ReplayDurable(reader, fileInfo.playerCount, mainUid)
    const allSteps = recordStepSnapshots(parseGameMsgs(reader, new ReplayParseClient(durable)), durable)
    const allCycles = recordCycleSnapshots(allSteps)
    this.replayData = { mainViewUId: durable.mainViewUId, rgfHeader, fileInfo, durable, allSteps, allCycles }
  }
}
