import '../client/register'
import { gameScreens } from '../client/screens'
import { GameRootComp } from './game-root-comp'

// The game's script: its client, and the table that shows it.

gameScreens.GameRootComp = GameRootComp
