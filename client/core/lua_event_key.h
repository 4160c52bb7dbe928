#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client {

// The numbers of the events that the client sends to the rules.
class LuaEventKey {
 public:
  static constexpr int SetLanguageKey = 9000;
  static constexpr int InitAllMapLoaded = 9001;
  static constexpr int UpdateMapInfo = 9002;
  static constexpr int ArmMove = 9003;
  static constexpr int ClickArmy = 9004;
  static constexpr int ReleaseOnTerrain = 9005;
  static constexpr int ReleaseOnArmy = 9007;
  static constexpr int ReleaseOnCastle = 9008;
  static constexpr int StartDragScreen = 9009;
  static constexpr int ClickTerrain = 9010;
  static constexpr int ClickUI = 9011;
  static constexpr int DragLegionToPos = 9012;
  static constexpr int ReleaseSelfLegion = 9013;
  static constexpr int CameraMoving = 9014;
  static constexpr int ArmyStateChange = 9015;
  static constexpr int ArmyHPPercentUpdate = 9016;
  static constexpr int TapDownSelfArmy = 9018;
  static constexpr int CancelDragLegion = 9019;
  static constexpr int ArmySelect = 9020;
  static constexpr int CastleStateChange = 9021;
  static constexpr int ArmyHurtHP = 9022;
  static constexpr int TapHeroArmy = 9023;
  static constexpr int ClickWorld = 9024;
  static constexpr int SwitchEmptyTag = 9025;
  static constexpr int FightFail = 9026;
  static constexpr int DragingScreen = 9027;
  static constexpr int CastleSelect = 9028;
  static constexpr int FightStart = 9029;
  static constexpr int FightEnd = 9030;
  static constexpr int CameraStopMove = 9031;
  static constexpr int ClickCastle = 9032;
  static constexpr int CreatArm = 9033;
  static constexpr int PlayBuff = 9034;
  static constexpr int SetCastleUnDelete = 9035;
  static constexpr int SetCastleShowArm = 9036;
  static constexpr int OnBeginClickUI = 9037;
  static constexpr int StartScaleScreen = 9039;
  static constexpr int ShowLongDragLegionTips = 9040;
  static constexpr int SkillTriggerEvent = 9041;
  static constexpr int WorldFogBlockChange = 9042;
  static constexpr int WorldFogBlockClick = 9043;
  static constexpr int PressOnWorld = 9044;
  static constexpr int LongPressCastle = 9045;
  static constexpr int SetIsEditorToLua = 9046;
  static constexpr int ClickTerrainBegin = 9047;
  static constexpr int MulTouchChange = 9048;
  static constexpr int OnClickMoreActor = 9049;
  static constexpr int OnCameraVisibleChange = 9050;
  static constexpr int OnLockBloom = 9051;
  static constexpr int ClickCityBuilding = 9100;
  static constexpr int DragCityBuilding = 9101;
  static constexpr int SCENELODCHANGE = 9102;
  static constexpr int CITYBUILDINGOVERLARP = 9103;
  static constexpr int CASTLEOVERLARP = 9104;
  static constexpr int CASTLEVISIBLE = 9105;
  static constexpr int LODCHANGE = 9106;
  static constexpr int DragCityToNewPos = 9107;
  static constexpr int CamReachLimitHeight = 9108;
  static constexpr int WorldToExpandCity = 9109;
  static constexpr int ExpandCityFinish = 9110;
  static constexpr int shrinkCity = 9111;
  static constexpr int ShrinkCityFinishToWorld = 9112;
  static constexpr int OnCancelPlaceBuilding = 9113;
  static constexpr int DragMultiBuildingsToNewPos = 9114;
  static constexpr int SelectMultiBuildings = 9115;
  static constexpr int CastleDelFromWorld = 9116;
  static constexpr int LODLOWFRECHANGE = 9117;
  static constexpr int SpwanAnimActorAi = 9120;
  static constexpr int DeleteAnimActorAi = 9121;
  static constexpr int EmptyActorSpwans = 9130;
  static constexpr int EmptyActorDeletes = 9131;
  static constexpr int EXPLORE_ACTOR = 9132;
  static constexpr int EmptyActorSpwan = 9133;
  static constexpr int EmptyActorDelete = 9134;
  static constexpr int OnLoginReturn = 9150;
  static constexpr int OnRecWebRequest = 9155;
  static constexpr int OnAppPause = 9156;
  static constexpr int OnAppQuit = 9157;
  static constexpr int OnLoginFail = 9158;
  static constexpr int OnClickBtnReturn = 9159;
  static constexpr int OnRecDevToken = 9160;
  static constexpr int OnLoginRestoreFail = 9162;
  static constexpr int OnIosAttCB = 9163;
  static constexpr int GMEvent = 9200;
  static constexpr int TweenFinish = 9300;
  static constexpr int OnScreenScale = 9301;
  static constexpr int CamReachLimitArea = 9302;
  static constexpr int MiniMapClick = 9410;
  static constexpr int MiniMapDrag = 9411;
  static constexpr int MiniMapDragEnd = 9412;
  static constexpr int DownloadDLCFail = 9500;
  static constexpr int DownloadDLCSuccess = 9501;
  static constexpr int DownloadDLCProcess = 9502;
  static constexpr int OnOrientationChange = 9550;
  static constexpr int OnPlayAudioLayer = 9551;
  static constexpr int OnUButtonClickEvent = 9560;
  static constexpr int CamDiveEvent = 9561;
  static constexpr int TerritoryPosValidChange = 9570;
  static constexpr int TerritoryBlockCalEnd = 9571;
  static constexpr int SetMultiTouchEvent = 9580;
  static constexpr int OnYIMSDKLogin = 9600;
  static constexpr int OnYIMSDKJoinRoom = 9601;
  static constexpr int OnYIMSDKRecMessage = 9602;
  static constexpr int OnYIMSDKGetContact = 9603;
  static constexpr int OnYIMSDKQueryHistoryMes = 9604;
  static constexpr int OnYIMSDKDownLoad = 9605;
  static constexpr int OnYIMSDKQueryRoomHisMesFromSer = 9606;
  static constexpr int OnYIMSDKSendMesStatus = 9607;
  static constexpr int OnYIMSDKSendAudioStatus = 9608;
  static constexpr int OnYIMSDKPlayCompletion = 9609;
  static constexpr int OnYIMSDKGetUserInfo = 9610;
  static constexpr int OnYIMSDKGetForbiddenSpeakInfo = 9611;
  static constexpr int OnYIMSDKAccusationResultNotify = 9612;
  static constexpr int OnYIMSDKBlockUser = 9613;
  static constexpr int OnYIMSDKGetBlockUsers = 9614;
  static constexpr int OnYIMSDKLeaveRoom = 9615;
  static constexpr int OnYIMBlockUser = 9616;
  static constexpr int ShootingGameEvent = 10000;
  static constexpr int ShootingShowEvent = 10001;
  static constexpr int ShootInitEvent = 10002;
  static constexpr int ShootExitEvent = 10003;
  static constexpr int ShootBulletTime = 10004;
  static constexpr int OnClickEndlessBlock = 10101;
  static constexpr int OnChangeEndlessBlockLegion = 10102;
  static constexpr int OnSelectEndlessBlockLegion = 10103;
  static constexpr int GameOverLoadEvent = 10104;
  static constexpr int GameFpsNormalEvent = 10105;
  static constexpr int ShootMazeClickTile = 10201;
  static constexpr int ShootMazeDrag = 10202;
  static constexpr int ShootMazeDragStart = 10203;
  static constexpr int ShootMazeDragEnd = 10204;
  static constexpr int CardBeginTouch = 10250;
  static constexpr int CardDragingTouch = 10251;
  static constexpr int CardReleaseTouch = 10252;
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
