// What the rules ask of the world, though another manager does it. Each line has the name that the
// rules use, the manager, and its own name for that. The manager's header tells the values.
#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/skill_manager.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/castles/guide_role_manager.h"
#include "client/core/lua/forward.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/world/environment/map_area_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "client/world/scene/res_level_effect_manager.h"

namespace client {

// The camera and the fingers
LUA_FORWARD(BigWorldManager, GetCurCameraFov, CameraManager, GetCurCameraFov);
// The rules look this up by its exact spelling, without the second a of Camera, while the manager
// spells it in full. Correcting the first name here would cut off the rules that call it.
LUA_FORWARD(BigWorldManager, GetCurCamerHeight, CameraManager, GetCurCameraHeight);
LUA_FORWARD(BigWorldManager, IsCameraControllerTicking, CameraManager, IsCurControllerTicking);
LUA_FORWARD(BigWorldManager, IsMainCameraVisible, CameraManager, IsMainCameraVisible);
LUA_FORWARD(BigWorldManager, RequestUpdateView, CameraManager, RequestUpdateView);
// The input manager answers this one and not the camera manager, although its neighbours above go
// there.
LUA_FORWARD(BigWorldManager, IsWorldCameraMoving, BigWorldInputManager, isCurCameraMoving);
LUA_FORWARD(BigWorldManager, OnRecevieWaitAoiData, BigWorldInputManager, OnRecevieWaitAoiData);
LUA_FORWARD(BigWorldManager, OnCancelWaitAoi, BigWorldInputManager, OnCancelWaitAoi);
// Clears what the input manager tracks; its own name for that is ClearTrackObj.
LUA_FORWARD(BigWorldManager, CancelTrackNodeObject, BigWorldInputManager, ClearTrackObj);
// This is the place on the screen. For the place on the ground the rules call GetTouchWorldPos,
// which is written out in big_world_manager_touch.cpp and asks TouchedGround.
LUA_FORWARD(BigWorldManager, GetTouchScreenPos, UInput, TapPosition);
// Read from the same UInput whose banTapScreen is set by ControlInputSystemTap.
LUA_FORWARD(BigWorldManager, GetTouchTapScreen, UInput, isTapScreen);

// The map and what lies on it. `LoadLevel` shows a map of its own, which lies in the world: there
// is one at a time.
LUA_FORWARD(BigWorldManager, SetManualEmptyActor, MapManager, SetManualEmptyActor);
// Counterpart of SetManualEmptyActor above; both must go to the same manager, which keeps these
// actors.
LUA_FORWARD(BigWorldManager, DelManualEmptyActor, MapManager, DelManualEmptyActor);
LUA_FORWARD(BigWorldManager, FillUnExploreActorIds, MapManager, FillAllUnExploreActorIds);
// The names differ in more than style: the rules say RemoveExploreActorId, the manager
// RemoveFindExploreActor. Search for the second one to find the code.
LUA_FORWARD(BigWorldManager, RemoveExploreActorId, MapManager, RemoveFindExploreActor);
LUA_FORWARD(BigWorldManager, SetMapRectVisible, MapManager, SetMapRectVisble);
// The manager's name is just SetVisible, so the rules' name has to say what is shown or hidden.
LUA_FORWARD(BigWorldManager, SetMapAreaNameVisible, MapAreaManager, SetVisible);
LUA_FORWARD(BigWorldManager, GetIndexByTerrId, MapAreaManager, GetIndexByTerrtoryId);
// Its counterpart UnLoadLevel isn't forwarded but written out in big_world_manager_map.cpp,
// because it takes an id that the manager's UnloadCurLevel doesn't.
LUA_FORWARD(BigWorldManager, LoadLevel, LevelManager, LoadLevel);
LUA_FORWARD(BigWorldManager, SpawnMark, MarkManager, SpawnMark);
LUA_FORWARD(BigWorldManager, DelMark, MarkManager, DeleteMark);
// GetMarkBandPos, the other question about a mark's place, is a written method in
// big_world_manager_map.cpp. A change to how marks are found concerns both.
LUA_FORWARD(BigWorldManager, GetMarkWorldPos, MarkManager, GetMarkWorldPos);
// Deletes every path at once. To delete by uid and line type the rules call ClearPath, which is
// written out because it has to turn the type into an int.
LUA_FORWARD(BigWorldManager, ClearAllPath, LinePathManager, DeleteAllPath);
LUA_FORWARD(BigWorldManager, ShowResLevelMask, ResLevelEffectManager, SetMaskVisible);
LUA_FORWARD(BigWorldManager, GetHUDFollow, HudManager, GetHUDFollow);
// RegisterHUDFollow is missing beside this line since it has a step of its own: it drops a null
// group before HudManager sees it.
LUA_FORWARD(BigWorldManager, UnRegisterHUDFollow, HudManager, UnRegisterHUDFollow);
LUA_FORWARD(BigWorldManager, SetScaleFactory, HudManager, SetScaleFactory);
LUA_FORWARD(BigWorldManager, SpawnEndlessBlock, EndlessLandManager, SpawnEndlessBlock);
LUA_FORWARD(BigWorldManager, DelEndlessBlock, EndlessLandManager, DeleteEndlessBlock);
// Resets the blocks together, while the two lines above spawn and delete them.
LUA_FORWARD(BigWorldManager, ResetEndlessBlock, EndlessLandManager, ResetAllBlocks);
LUA_FORWARD(BigWorldManager, SetEndlessBlockLegionByUid, EndlessLandManager, SetLegionByUid);
LUA_FORWARD(BigWorldManager, ChangeBlockSelect, EndlessLandManager, ChangeBlockSelect);
// The rules' name speaks of a check, but the call lands in SetLegionNumMax. Don't take it for a
// mere question when moving or dropping calls.
LUA_FORWARD(BigWorldManager, CheckLegionNumMax, EndlessLandManager, SetLegionNumMax);
LUA_FORWARD(BigWorldManager, SetEndlessBlockVisible, EndlessLandManager, SetBlockVisible);

// Castles and the tutorial
LUA_FORWARD(BigWorldManager, CheckPlaceCastleInFog, CastleManager, CheckCastleColliderIsInFog);
LUA_FORWARD(BigWorldManager, GetCastleCityState, CastleManager, GetCastleCityState);
// Easily mixed up with the next line. This one goes to GameViewPortContainsCastle, the next one to
// IsCastleInGameViewPort.
LUA_FORWARD(BigWorldManager, CheckExistCastleInViewPort, CastleManager, GameViewPortContainsCastle);
LUA_FORWARD(BigWorldManager, CheckCastleInViewPort, CastleManager, IsCastleInGameViewPort);
LUA_FORWARD(BigWorldManager, SetServerGuideId, GuideManager, SetServerGuideId);
// The current guide id and the server's, one line above, are set by separate calls; neither line
// here sets both.
LUA_FORWARD(BigWorldManager, SetCurGuideId, GuideManager, SetCurGuideId);
LUA_FORWARD(BigWorldManager, SetGuideBuilderArea, GuideManager, SetShowBuilderOutArea);
// The C++ method of the same name in big_world_manager_guide.cpp ends in the same call of
// GuideRoleManager. Keep the two in step.
LUA_FORWARD(BigWorldManager, DeleteGuideRole, GuideRoleManager, DeleteGuideRole);

// Armies, their fights and effects
LUA_FORWARD(BigWorldManager, ChangeToDeathStatue, ArmManager, ChangeToDeathStatue);
LUA_FORWARD(BigWorldManager, MoveArmy, ArmManager, MoveArmy);
LUA_FORWARD(BigWorldManager, StopArmy, ArmManager, StopArmy);
LUA_FORWARD(BigWorldManager, ArmyJumpToPos, ArmManager, ArmyJumpToPos);
LUA_FORWARD(BigWorldManager, SetArmScale, ArmManager, SetArmScale);
// The rules' word Special is lost on the way: the manager has one SetArmLayer.
LUA_FORWARD(BigWorldManager, ChangeArmSpecialLayer, ArmManager, SetArmLayer);
LUA_FORWARD(BigWorldManager, SetArmSimple, ArmManager, SetToSimple);
// Both sides share the spelling Deleta. The manager's may be changed together with the last name
// here, but the first one belongs to the rules.
LUA_FORWARD(BigWorldManager, DeletaAllArm, ArmManager, DeletaAllArm);
LUA_FORWARD(BigWorldManager, DeleteArmSoldier, ArmManager, DeleteArmSoldier);
// OwnWay in big_world_manager_map.cpp asks the same question and checks the answer for null, as an
// army may not be there.
LUA_FORWARD(BigWorldManager, GetArmy, ArmManager, GetArmy);
LUA_FORWARD(BigWorldManager, IsArmShowHud, ArmManager, IsArmShowHud);
LUA_FORWARD(BigWorldManager, UpdateArmyBlood, ArmManager, UpdateArmyBlood);
// The manager's name is PreLodSoldier, without the a. It has to do with loading and not with
// levels of detail.
LUA_FORWARD(BigWorldManager, PreLoadSoldier, SoldierManager, PreLodSoldier);
LUA_FORWARD(BigWorldManager, ClearAllTrack, TrackManager, ClearAll);
LUA_FORWARD(BigWorldManager, IsInFight, FightManager, IsInFight);
LUA_FORWARD(BigWorldManager, UpdateSkill, SkillManager, UpdateSkill);
// Buffs go to SkillManager as skills do; there is no manager of their own for them here.
LUA_FORWARD(BigWorldManager, UpdateBuff, SkillManager, UpdateBuff);
// The manager calls this Reveive, which nobody would find by looking for a method that hides.
LUA_FORWARD(BigWorldManager, HideArmEffect, ArmEffectManager, Reveive);
LUA_FORWARD(BigWorldManager, ShowTerrainEffect, ActorSelectEffectManager, ShowTerrainEffect);
// The manager's PlayTweenByType is wider than the rules' name, which speaks of scaling the terrain
// effect.
LUA_FORWARD(BigWorldManager, TweenScaleTerrainEffect, ActorSelectEffectManager, PlayTweenByType);
// The rules' target effect is the manager's ShowTimeBackEffect; a search for Target in the manager
// won't lead there.
LUA_FORWARD(BigWorldManager, ShowTargetEffect, ActorSelectEffectManager, ShowTimeBackEffect);
LUA_FORWARD(BigWorldManager, CloseArmSlelectEffect, ActorSelectEffectManager,
            CloseArmSlelectEffect);
// Only the word Arm sets this apart from the line above, but it calls CloseAll instead of closing
// the effect of an arm.
LUA_FORWARD(BigWorldManager, CloseSlelectEffect, ActorSelectEffectManager, CloseAll);

}  // namespace client
