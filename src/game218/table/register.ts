import '../client/register'
import { gameScreens } from '../client/screens'
import { BoxDissolveComp } from '../extras/box/box-dissolve-comp'
import { PropItemAnimationComp } from '../extras/props/prop-item-animation-comp'
import { VoiceMgr } from '../extras/voice/voice-mgr'
import { GameRootComp } from './game-root-comp'

// The entry of the game's script. The client can't import the table's screens, so they are registered for it here.

gameScreens.GameRootComp = GameRootComp
gameScreens.PropItemAnimationComp = PropItemAnimationComp
gameScreens.BoxDissolveComp = BoxDissolveComp
gameScreens.VoiceMgr = VoiceMgr
