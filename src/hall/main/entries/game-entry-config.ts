import { MAIN_GAME_ID, PlayMethod } from '../../rooms/node-props'
import { GamePortfolioHelper } from './game-portfolio-helper'

/** The hall's big buttons, by the number in their names: "btn_game_1" is `CLASSIC`. */
export enum ENTRY_BTN_ID {
  CLASSIC = 1,
  NO_SHUFFLE = 2,
  BHT = 3,
  JOY = 10,
  RECOMMEND = 11,
  MORE = 12,
  RACE = 20,
  TEAM = 21,
  FRIEND = 22,
}

export enum EntryActionType {
  ROOM_LIST = 'room_list',
  MORE_GAMES = 'more_games',
  GAME_BOX = 'game_box',
  ACTIVITY = 'activity',
  TEAM = 'team',
  CONTEST = 'contest',
}

export interface EntryConfig {
  actionType: EntryActionType
  /** The button's name in the analytics. */
  traceName?: string
  gameId?: number
  playMethod?: PlayMethod
  /** The variants of the game (play methods) that the room list offers. */
  playMethods?: PlayMethod[]
  activityName?: string
  /** An animation of the package "hallBase". */
  spineRes?: string
  spineAni?: string
}

const { ClassicTamblo, NoShuffleTamblo, BHTTamblo, Team } = PlayMethod
const gameId = MAIN_GAME_ID

const rooms = (playMethod: PlayMethod, traceName: string, spineRes: string): EntryConfig => ({
  actionType: EntryActionType.ROOM_LIST,
  gameId,
  playMethod,
  playMethods: [ClassicTamblo, NoShuffleTamblo, BHTTamblo],
  traceName,
  spineRes,
  spineAni: `ani_${spineRes}`,
})

const ENTRIES: Record<number, EntryConfig | undefined> = {
  [ENTRY_BTN_ID.CLASSIC]: rooms(ClassicTamblo, '翻簇', 'tb_jingdian'),
  [ENTRY_BTN_ID.NO_SHUFFLE]: rooms(NoShuffleTamblo, '不洗牌', 'tb_bxp'),
  [ENTRY_BTN_ID.BHT]: rooms(BHTTamblo, '八红桃', 'tb_8laizi'),
  [ENTRY_BTN_ID.JOY]: { actionType: EntryActionType.ACTIVITY, activityName: 'JoyCenter', traceName: '娱乐大厅' },
  [ENTRY_BTN_ID.MORE]: { actionType: EntryActionType.MORE_GAMES, traceName: '更多游戏' },
  [ENTRY_BTN_ID.RACE]: { actionType: EntryActionType.CONTEST, traceName: '比赛' },
  [ENTRY_BTN_ID.TEAM]: {
    actionType: EntryActionType.TEAM,
    gameId,
    playMethod: Team,
    playMethods: [Team],
    traceName: '2v2组队',
  },
  [ENTRY_BTN_ID.FRIEND]: { actionType: EntryActionType.GAME_BOX, gameId, traceName: '好友同玩' },
}

/** What the hall's big buttons do. */
export const GameEntryConfig = {
  getEntryConfig(id: number): EntryConfig | null {
    if (id !== ENTRY_BTN_ID.RECOMMEND) return ENTRIES[id] ?? null
    const gameId = GamePortfolioHelper.getRecommendGameId()
    return { actionType: EntryActionType.ROOM_LIST, gameId, traceName: '推荐' }
  },
}

/** The number in the name of the layout with the hall's big buttons. The app's switches choose the layout. */
export const entryListId = ({ storeExamine, eightwild, race }: Record<string, unknown>): number =>
  (storeExamine ? 10 : 6) + (eightwild ? 0 : 2) + (race ? 0 : 1)
