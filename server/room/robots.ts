import type { RoomSeed } from '../lobby/game-tree'
import { type Profile, User } from '../users'

/** The ids of all robots are above this number, and the ids of all accounts are below it. */
const FIRST_ID = 0xf0000000
const FACES = 8

const names = [
  ...['晚风', '山野客', '小鱼干', '老张', '桂花糕', '一叶舟', '北方的雪', '阿宝', '茶馆掌柜', '清风', '大橘', '南山南'],
  ...['七里香', '慢半拍', '豆沙包', '陈皮', '听雨', '二胖', '江湖旧友', '麦芽糖', '夜归人', '木子', '青柠', '老顽童'],
]
const people = names.map((nickname, at) => ({ nickname, faceId: at % FACES }))

/** Makes robots that look like players: with a name, a face, coins that fit the room and a record of games. */
export class Robots {
  private lastId = FIRST_ID

  constructor(private readonly random: () => number) {}

  /** Makes a robot whose name and face nobody at the table (`company`) has. */
  make(seed: RoomSeed, company: readonly Profile[]): User {
    const free = people.filter(({ nickname, faceId }) =>
      company.every((other) => other.nickname !== nickname && other.faceId !== faceId),
    )
    const user = new User(++this.lastId, {
      ...free[this.below(free.length)],
      gender: 1 + this.below(2),
      charm: this.below(300),
      vipGrade: this.below(4),
    })
    const played = 20 + this.below(400)
    const won = Math.round(played * (0.4 + this.random() * 0.2))
    Object.assign(user.record, { win: won, lost: played - won })
    this.supply(user, seed)
    return user
  }

  /** If the robot's coins don't fit the room, gives the robot an amount that does. */
  supply(user: User, seed: RoomSeed): void {
    const { minBeans, maxBeans, baseScore } = seed
    const { beans } = user.profile
    const enough = Math.max(minBeans, baseScore * 64)
    if (beans >= enough && beans <= maxBeans) return
    const most = Math.min(maxBeans, enough * 6)
    user.change({ beans: Math.round(enough + this.random() * Math.max(0, most - enough)) })
  }

  private below(count: number): number {
    return Math.floor(this.random() * count)
  }
}
