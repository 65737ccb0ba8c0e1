import '../client/register'
import { gameScreens } from '../client/screens'
import { BoxDissolveComp } from '../extras/box/box-dissolve-comp'
import { PropItemAnimationComp } from '../extras/props/prop-item-animation-comp'
import { VoiceMgr } from '../extras/voice/voice-mgr'
import { GameRootComp } from './game-root-comp'

// The game's script begins here. The folder `client` can't import the table's classes. So this file puts the classes
// into `gameScreens`, where `client` finds them.

gameScreens.GameRootComp = GameRootComp
gameScreens.PropItemAnimationComp = PropItemAnimationComp
gameScreens.BoxDissolveComp = BoxDissolveComp
gameScreens.VoiceMgr = VoiceMgr
