#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client {

// The events that the client sends to the rules: number, then values in order. Fingers are places on the screen.
class LuaEventKey {
 public:
  static constexpr int SetLanguageKey = 9000;  // never sent
  static constexpr int InitAllMapLoaded = 9001;
  static constexpr int UpdateMapInfo = 9002;     // center, size, height, beyond the top, for a move
  static constexpr int ArmMove = 9003;           // never sent
  static constexpr int ClickArmy = 9004;         // uid, kind
  static constexpr int ReleaseOnTerrain = 9005;  // uid, place (x, z)
  static constexpr int ReleaseOnArmy = 9007;     // uid, uid of the other
  static constexpr int ReleaseOnCastle = 9008;   // uid, uid of the castle
  static constexpr int StartDragScreen = 9009;
  static constexpr int ClickTerrain = 9010;  // finger, place
  static constexpr int ClickUI = 9011;
  static constexpr int DragLegionToPos = 9012;    // uid, place (x, z), uid of the target if any
  static constexpr int ReleaseSelfLegion = 9013;  // uid
  static constexpr int CameraMoving = 9014;       // center of the view
  static constexpr int ArmyStateChange =
      9015;  // uid, whether its plate shows, uid of its enemy in a fight
  static constexpr int ArmyHPPercentUpdate = 9016;  // uid, share left, soldiers left, lost now
  static constexpr int TapDownSelfArmy = 9018;      // never sent
  static constexpr int CancelDragLegion = 9019;     // uid
  static constexpr int ArmySelect = 9020;           // uid, selected, uid of who selects it
  static constexpr int CastleStateChange = 9021;  // of a mark: uid, kind, shown, tab, being placed
  static constexpr int ArmyHurtHP = 9022;         // never sent
  static constexpr int TapHeroArmy = 9023;        // uid, tapped
  static constexpr int ClickWorld = 9024;
  static constexpr int SwitchEmptyTag = 9025;  // over nothing, uid if one is dragged
  static constexpr int FightFail = 9026;       // uid of an army that has lost all its men
  static constexpr int DragingScreen = 9027;
  static constexpr int CastleSelect = 9028;  // uid, selected, kind, uid of who is dragged there
  static constexpr int FightStart = 9029;    // never sent
  static constexpr int FightEnd = 9030;      // never sent
  static constexpr int CameraStopMove = 9031;
  static constexpr int ClickCastle = 9032;        // kind, own, uid
  static constexpr int CreatArm = 9033;           // never sent
  static constexpr int PlayBuff = 9034;           // uid, buff
  static constexpr int SetCastleUnDelete = 9035;  // uid, whether it can be deleted
  static constexpr int SetCastleShowArm = 9036;   // uid, shown
  static constexpr int OnBeginClickUI = 9037;     // finger
  static constexpr int StartScaleScreen = 9039;
  static constexpr int ShowLongDragLegionTips = 9040;
  static constexpr int SkillTriggerEvent = 9041;    // texts: object, event
  static constexpr int WorldFogBlockChange = 9042;  // area, lifted
  static constexpr int WorldFogBlockClick = 9043;   // place (x, z), fog point, finger
  static constexpr int PressOnWorld = 9044;         // -1; in the card scene nothing
  static constexpr int LongPressCastle = 9045;      // uid, pressed
  static constexpr int SetIsEditorToLua = 9046;     // never sent
  static constexpr int ClickTerrainBegin = 9047;    // finger, place
  static constexpr int MulTouchChange = 9048;
  static constexpr int OnClickMoreActor = 9049;       // armies
  static constexpr int OnCameraVisibleChange = 9050;  // camera, visible
  static constexpr int OnLockBloom = 9051;
  static constexpr int ClickCityBuilding = 9100;     // uid of the city, uid, index if it is a tower
  static constexpr int DragCityBuilding = 9101;      // uid of the city, uid
  static constexpr int SCENELODCHANGE = 9102;        // share of the height, height
  static constexpr int CITYBUILDINGOVERLARP = 9103;  // uid, whether it fits there
  static constexpr int CASTLEOVERLARP = 9104;        // uid, whether it fits there
  static constexpr int CASTLEVISIBLE = 9105;        // table: states = uids to show, 0, uids to hide
  static constexpr int LODCHANGE = 9106;            // band
  static constexpr int DragCityToNewPos = 9107;     // uid of the city, uid, index of the place
  static constexpr int CamReachLimitHeight = 9108;  // -1 lowest, 1 highest
  static constexpr int WorldToExpandCity = 9109;
  static constexpr int ExpandCityFinish = 9110;
  static constexpr int shrinkCity = 9111;
  static constexpr int ShrinkCityFinishToWorld = 9112;
  static constexpr int OnCancelPlaceBuilding = 9113;
  static constexpr int DragMultiBuildingsToNewPos = 9114;  // buildings, the dragged one if any
  static constexpr int SelectMultiBuildings = 9115;        // turned, buildings
  static constexpr int CastleDelFromWorld = 9116;          // uid
  static constexpr int LODLOWFRECHANGE = 9117;             // never sent
  static constexpr int SpwanAnimActorAi = 9120;            // number, actor, radius, home
  static constexpr int DeleteAnimActorAi = 9121;           // number
  static constexpr int EmptyActorSpwans = 9130;            // for each place an EmptyEventParam
  static constexpr int EmptyActorDeletes = 9131;           // the same
  static constexpr int EXPLORE_ACTOR = 9132;               // never sent
  static constexpr int EmptyActorSpwan = 9133;             // name, place
  static constexpr int EmptyActorDelete = 9134;            // name
  static constexpr int OnLoginReturn = 9150;               // whether the account is new
  static constexpr int OnRecWebRequest = 9155;  // request, success, answer, data of the caller
  static constexpr int OnAppPause = 9156;       // paused
  static constexpr int OnAppQuit = 9157;
  static constexpr int OnLoginFail = 9158;
  static constexpr int OnClickBtnReturn = 9159;
  static constexpr int OnRecDevToken = 9160;  // token
  static constexpr int OnLoginRestoreFail = 9162;
  static constexpr int OnIosAttCB = 9163;
  static constexpr int GMEvent = 9200;        // never sent
  static constexpr int TweenFinish = 9300;    // texts: panel, group
  static constexpr int OnScreenScale = 9301;  // never sent
  static constexpr int CamReachLimitArea = 9302;
  static constexpr int MiniMapClick = 9410;        // finger
  static constexpr int MiniMapDrag = 9411;         // finger
  static constexpr int MiniMapDragEnd = 9412;      // finger
  static constexpr int DownloadDLCFail = 9500;     // label
  static constexpr int DownloadDLCSuccess = 9501;  // label
  static constexpr int DownloadDLCProcess = 9502;  // label, share done
  static constexpr int OnOrientationChange = 9550;
  static constexpr int OnPlayAudioLayer = 9551;         // layer, playing
  static constexpr int OnUButtonClickEvent = 9560;      // name of the button
  static constexpr int CamDiveEvent = 9561;             // height, begins, up
  static constexpr int TerritoryPosValidChange = 9570;  // valid
  static constexpr int TerritoryBlockCalEnd = 9571;     // number of blocks
  static constexpr int SetMultiTouchEvent = 9580;
  static constexpr int OnYIMSDKLogin = 9600;                   // logged in, then error
  static constexpr int OnYIMSDKJoinRoom = 9601;                // error, room
  static constexpr int OnYIMSDKRecMessage = 9602;              // message
  static constexpr int OnYIMSDKGetContact = 9603;              // contacts
  static constexpr int OnYIMSDKQueryHistoryMes = 9604;         // player, how many remain, messages
  static constexpr int OnYIMSDKDownLoad = 9605;                // message, file
  static constexpr int OnYIMSDKQueryRoomHisMesFromSer = 9606;  // error, room, number left, list
  static constexpr int OnYIMSDKSendMesStatus = 9607;  // request, error, time, banned, reason, till
  static constexpr int OnYIMSDKSendAudioStatus = 9608;  // the same, after the error file, seconds
  static constexpr int OnYIMSDKPlayCompletion = 9609;   // error, file
  static constexpr int OnYIMSDKGetUserInfo = 9610;      // texts: player, what he tells of himself
  static constexpr int OnYIMSDKGetForbiddenSpeakInfo = 9611;   // error, bans
  static constexpr int OnYIMSDKAccusationResultNotify = 9612;  // player, result, time
  static constexpr int OnYIMSDKBlockUser = 9613;               // player, blocked
  static constexpr int OnYIMSDKGetBlockUsers = 9614;           // players
  static constexpr int OnYIMSDKLeaveRoom = 9615;               // room
  static constexpr int OnYIMBlockUser = 9616;                  // never sent
  static constexpr int ShootingGameEvent = 10000;  // ShootingGameEventKey, map event, values
  static constexpr int ShootingShowEvent = 10001;  // ShootingShowEventKey, its values
  static constexpr int ShootInitEvent = 10002;
  static constexpr int ShootExitEvent = 10003;
  static constexpr int ShootBulletTime = 10004;             // begins
  static constexpr int OnClickEndlessBlock = 10101;         // place, empty
  static constexpr int OnChangeEndlessBlockLegion = 10102;  // place, place of the other
  static constexpr int OnSelectEndlessBlockLegion = 10103;  // selected, place if it is
  static constexpr int GameOverLoadEvent = 10104;
  static constexpr int GameFpsNormalEvent = 10105;
  static constexpr int ShootMazeClickTile = 10201;  // board, transform of the tile or nil
  static constexpr int ShootMazeDrag = 10202;       // board, pixels to the right
  static constexpr int ShootMazeDragStart = 10203;  // board
  static constexpr int ShootMazeDragEnd = 10204;    // board
  static constexpr int CardBeginTouch = 10250;      // place, what is there or nil
  static constexpr int CardDragingTouch = 10251;    // place, what is there or nil
  static constexpr int CardReleaseTouch = 10252;    // place, what is there or nil
  DESCRIBE_LONG(
      LuaEventKey, (),
      (SetLanguageKey, InitAllMapLoaded, UpdateMapInfo, ArmMove, ClickArmy, ReleaseOnTerrain,
       ReleaseOnArmy, ReleaseOnCastle, StartDragScreen, ClickTerrain, ClickUI, DragLegionToPos,
       ReleaseSelfLegion, CameraMoving, ArmyStateChange, ArmyHPPercentUpdate, TapDownSelfArmy,
       CancelDragLegion, ArmySelect, CastleStateChange, ArmyHurtHP, TapHeroArmy, ClickWorld,
       SwitchEmptyTag, FightFail, DragingScreen, CastleSelect, FightStart, FightEnd, CameraStopMove,
       ClickCastle, CreatArm, PlayBuff, SetCastleUnDelete, SetCastleShowArm, OnBeginClickUI,
       StartScaleScreen, ShowLongDragLegionTips, SkillTriggerEvent, WorldFogBlockChange,
       WorldFogBlockClick, PressOnWorld, LongPressCastle, SetIsEditorToLua, ClickTerrainBegin),
      (MulTouchChange, OnClickMoreActor, OnCameraVisibleChange, OnLockBloom, ClickCityBuilding,
       DragCityBuilding, SCENELODCHANGE, CITYBUILDINGOVERLARP, CASTLEOVERLARP, CASTLEVISIBLE,
       LODCHANGE, DragCityToNewPos, CamReachLimitHeight, WorldToExpandCity, ExpandCityFinish,
       shrinkCity, ShrinkCityFinishToWorld, OnCancelPlaceBuilding, DragMultiBuildingsToNewPos,
       SelectMultiBuildings, CastleDelFromWorld, LODLOWFRECHANGE, SpwanAnimActorAi,
       DeleteAnimActorAi, EmptyActorSpwans, EmptyActorDeletes, EXPLORE_ACTOR, EmptyActorSpwan,
       EmptyActorDelete, OnLoginReturn, OnRecWebRequest, OnAppPause, OnAppQuit, OnLoginFail,
       OnClickBtnReturn, OnRecDevToken, OnLoginRestoreFail, OnIosAttCB, GMEvent, TweenFinish,
       OnScreenScale, CamReachLimitArea, MiniMapClick, MiniMapDrag, MiniMapDragEnd),
      (DownloadDLCFail, DownloadDLCSuccess, DownloadDLCProcess, OnOrientationChange,
       OnPlayAudioLayer, OnUButtonClickEvent, CamDiveEvent, TerritoryPosValidChange,
       TerritoryBlockCalEnd, SetMultiTouchEvent, OnYIMSDKLogin, OnYIMSDKJoinRoom,
       OnYIMSDKRecMessage, OnYIMSDKGetContact, OnYIMSDKQueryHistoryMes, OnYIMSDKDownLoad,
       OnYIMSDKQueryRoomHisMesFromSer, OnYIMSDKSendMesStatus, OnYIMSDKSendAudioStatus,
       OnYIMSDKPlayCompletion, OnYIMSDKGetUserInfo, OnYIMSDKGetForbiddenSpeakInfo,
       OnYIMSDKAccusationResultNotify, OnYIMSDKBlockUser, OnYIMSDKGetBlockUsers, OnYIMSDKLeaveRoom,
       OnYIMBlockUser, ShootingGameEvent, ShootingShowEvent, ShootInitEvent, ShootExitEvent,
       ShootBulletTime, OnClickEndlessBlock, OnChangeEndlessBlockLegion, OnSelectEndlessBlockLegion,
       GameOverLoadEvent, GameFpsNormalEvent, ShootMazeClickTile, ShootMazeDrag, ShootMazeDragStart,
       ShootMazeDragEnd, CardBeginTouch, CardDragingTouch, CardReleaseTouch))
};

}  // namespace client
