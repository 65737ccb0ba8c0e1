/** How the lobby's tree numbers the grades of rooms and the ways of playing. Nothing here reads it. */
export enum RoomType {
  NewBee = 0,
  Primary = 1,
  Medium = 2,
  Advanced = 3,
  Master = 4,
}

export const RoomTypeName: readonly string[] = ['新手场', '初级场', '中级场', '高级场', '大师场']

export enum PlayMethod {
  QianBian = 0,
  JingDian = 1,
  HuoPin = 2,
  BoxRoom = 3,
  Team = 4,
}

export const PlayMethodName: readonly string[] = ['千变', '经典', '火拼', '包厢', '2v2']
