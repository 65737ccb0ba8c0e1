/*
 * Converts texts, counts and bit sets to and from the bytes of a ByteArchive. Reader and writer
 * must take the fields in the same order, because nothing in the bytes names them. Strings build
 * on the length methods, and a long length is read by the count reader, so those two formats have
 * to change together.
 */
import { decodeGbk, encodeGbk } from '../../platform/io/gbk'
import type { Bitset } from './bitset'
import { type ByteArchive, u8, u16, u32 } from './byte-archive'

const WORD = 32

/** Reads and writes texts, counts and bit sets. A small length or count takes only one or two bytes. */
export const CustomSerializer = {
  QZGAME_CODEC_UTF8: 1,
  INT_MAX: 2147483647,

  // 0xff and 0xffff announce a wider field, so they can't stand for themselves: 254 takes one
  // byte, but 255 becomes 0xff and then a u16 of 255.
  MfcWriteStringLength(archive: ByteArchive, length: number): void {
    if (length < 0xff) archive.push([u8(length)])
    else if (length < 0xffff) archive.push([u8(0xff), u16(length)])
    else archive.push([u8(0xff), u16(0xffff), u32(length)])
  },

  MfcReadStringLength(archive: ByteArchive): number {
    const byte = archive.u8()
    return byte < 0xff ? byte : CustomSerializer.MfcLoadCount(archive)
  },

  MfcSaveString(archive: ByteArchive, text: string): void {
    // The length counts GBK bytes, not characters: 'ab翻' gives 4.
    const bytes = encodeGbk(text)
    CustomSerializer.MfcWriteStringLength(archive, bytes.length)
    archive.write(bytes)
  },

  MfcLoadString(archive: ByteArchive): string {
    return decodeGbk(archive.view(CustomSerializer.MfcReadStringLength(archive)))
  },

  MfcSaveCount(archive: ByteArchive, count: number): void {
    if (count < 0xffff) archive.push([u16(count)])
    else archive.push([u16(0xffff), u32(count)])
  },

  MfcLoadCount(archive: ByteArchive): number {
    const short = archive.u16()
    if (short < 0xffff) return short
    const long = archive.u32()
    return long < 0xffffffff ? long : archive.u64()
  },

  SaveBitset(archive: ByteArchive, bits: Pick<Bitset, 'size' | 'test'>): void {
    const words = new Array<number>(Math.ceil(bits.size() / WORD)).fill(0)
    // Bit 33 lands in word 1 as bit 1.
    for (let i = 0; i < bits.size(); i++) if (bits.test(i)) words[i >> 5]! |= 1 << (i % WORD)
    archive.push([u16(words.length), ...words])
  },

  /** Reads a bit set and gives its first 32 bits as text, bit 0 first; '' for an empty set. */
  LoadBitset(archive: ByteArchive): string {
    const words = archive.u16()
    if (words === 0) return ''
    const first = archive.u32()
    // Skips the remaining words, so that the next read starts after the set.
    archive.read((words - 1) * 4)
    return [...first.toString(2).padStart(WORD, '0')].reverse().join('')
  },
}
