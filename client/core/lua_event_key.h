#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client {

// The numbers of the events that the client sends to the rules, each with the values that it
// carries, in order. A finger is carried as its place on the screen.
class LuaEventKey {
 public:
  static constexpr int SetLanguageKey = 9000;  // the client never sends this event
  static constexpr int InitAllMapLoaded = 9001;
  // Event of a changed view, with its centre, size and height, whether that is above the server's
  // last level, and whether it is a preview.
  static constexpr int UpdateMapInfo = 9002;
  static constexpr int ArmMove = 9003;           // the client never sends this event
  static constexpr int ClickArmy = 9004;         // event with the uid and kind of the army
  static constexpr int ReleaseOnTerrain = 9005;  // event with the dropped army's uid and place
  static constexpr int ReleaseOnArmy = 9007;     // event with the uids of dropped army and target
  static constexpr int ReleaseOnCastle = 9008;   // event with the uids of dropped army and castle
  static constexpr int StartDragScreen = 9009;
  static constexpr int ClickTerrain = 9010;  // event with the finger and the ground under it
  static constexpr int ClickUI = 9011;
  // Event of an army's drag, with the army's uid, x and z under it, and the uid of the target if
  // any.
  static constexpr int DragLegionToPos = 9012;
  static constexpr int ReleaseSelfLegion = 9013;  // event with the uid of the army that was let go
  static constexpr int CameraMoving = 9014;       // event with the centre of the camera's view
  static constexpr int ArmyStateChange =
      9015;  // event with the army's uid, whether its plate shows, its enemy's uid
  // Event of an army's losses, with its uid, its share of life, the soldiers left and those just
  // lost.
  static constexpr int ArmyHPPercentUpdate = 9016;
  static constexpr int TapDownSelfArmy = 9018;   // the client never sends this event
  static constexpr int CancelDragLegion = 9019;  // event with the uid of the army let go
  // Event of a selection, with the army's uid, whether it is selected, and the uid of who selects
  // it.
  static constexpr int ArmySelect = 9020;
  // Event of a changed map mark, with its uid and kind, whether it shows, its tab, and whether it
  // is being put.
  static constexpr int CastleStateChange = 9021;
  static constexpr int ArmyHurtHP = 9022;   // the client never sends this event
  static constexpr int TapHeroArmy = 9023;  // event with the army's uid, and whether it is tapped
  static constexpr int ClickWorld = 9024;
  // Event of a drag that reaches empty ground or leaves it, with whether it is there, and the
  // army's uid.
  static constexpr int SwitchEmptyTag = 9025;
  static constexpr int FightFail = 9026;  // event with the uid of an army that lost all its men
  static constexpr int DragingScreen = 9027;
  // Event of a castle under dragged troops, with its uid, whether it is selected, its kind, and the
  // troops' uid.
  static constexpr int CastleSelect = 9028;
  static constexpr int FightStart = 9029;  // the client never sends this event
  static constexpr int FightEnd = 9030;    // the client never sends this event
  static constexpr int CameraStopMove = 9031;
  // Event of a tap on a castle, with its kind, whether it is the player's own, and its uid.
  static constexpr int ClickCastle = 9032;
  static constexpr int CreatArm = 9033;  // the client never sends this event
  static constexpr int PlayBuff = 9034;  // event with the army's uid and the buff
  // Event that tells by a castle's uid whether it can be deleted.
  static constexpr int SetCastleUnDelete = 9035;
  // Event that tells by a castle's uid whether its army shows.
  static constexpr int SetCastleShowArm = 9036;
  static constexpr int OnBeginClickUI = 9037;  // event with the place of the finger
  static constexpr int StartScaleScreen = 9039;
  static constexpr int ShowLongDragLegionTips = 9040;
  static constexpr int SkillTriggerEvent = 9041;  // event with the names of an object and an event
  // Event of changed fog, with its area, and whether it has lifted.
  static constexpr int WorldFogBlockChange = 9042;
  // Event of a tap on fog, with the touched x and z, the fog point there, and the finger.
  static constexpr int WorldFogBlockClick = 9043;
  static constexpr int PressOnWorld = 9044;       // event with -1; in the card scene with nothing
  static constexpr int LongPressCastle = 9045;    // event with the castle's uid, whether pressed
  static constexpr int SetIsEditorToLua = 9046;   // the client never sends this event
  static constexpr int ClickTerrainBegin = 9047;  // event with the finger and the ground under it
  static constexpr int MulTouchChange = 9048;
  static constexpr int OnClickMoreActor = 9049;  // event with the armies under the finger
  // Event of a camera that shows or hides, with the camera, and whether its picture is visible.
  static constexpr int OnCameraVisibleChange = 9050;
  static constexpr int OnLockBloom = 9051;
  // Event of a tap on a building, with the uids of city and building, and the index if that is a
  // tower.
  static constexpr int ClickCityBuilding = 9100;
  static constexpr int DragCityBuilding = 9101;  // event with the uids of city and building
  // Event of the camera's new height, with its place in the range of heights, from 0 to 1, and the
  // height itself.
  static constexpr int SCENELODCHANGE = 9102;
  // Event of a dragged building, with its uid, and whether it fits there.
  static constexpr int CITYBUILDINGOVERLARP = 9103;
  static constexpr int CASTLEOVERLARP = 9104;  // event with the castle's uid, whether it fits there
  // Event of castles that come into view and leave it, with a table whose `states` are the uids of
  // those to show, 0, and the uids of those to hide.
  static constexpr int CASTLEVISIBLE = 9105;
  static constexpr int LODCHANGE = 9106;  // event with the camera's new level of detail
  // Event of a building that was dragged elsewhere, with the uids of city and building, and the
  // index of its new place.
  static constexpr int DragCityToNewPos = 9107;
  // Event of a camera that can't go further, with -1 at its lowest height, 1 at its highest.
  static constexpr int CamReachLimitHeight = 9108;
  static constexpr int WorldToExpandCity = 9109;
  static constexpr int ExpandCityFinish = 9110;
  static constexpr int shrinkCity = 9111;
  static constexpr int ShrinkCityFinishToWorld = 9112;
  static constexpr int OnCancelPlaceBuilding = 9113;
  // Event of a dragged line of buildings, with these, and the one under the finger if any.
  static constexpr int DragMultiBuildingsToNewPos = 9114;
  // Event of a selected line of buildings, with whether it is turned, then the buildings.
  static constexpr int SelectMultiBuildings = 9115;
  static constexpr int CastleDelFromWorld = 9116;  // event with the castle's uid
  static constexpr int LODLOWFRECHANGE = 9117;     // the client never sends this event
  // Event of an animal that comes into view, with its number, the animal itself, how far it may
  // walk, and its home.
  static constexpr int SpwanAnimActorAi = 9120;
  static constexpr int DeleteAnimActorAi = 9121;  // event with the animal's number
  static constexpr int EmptyActorSpwans = 9130;   // event with EmptyEventParams of places to fill
  static constexpr int EmptyActorDeletes = 9131;  // event with EmptyEventParams of places to clear
  static constexpr int EXPLORE_ACTOR = 9132;      // the client never sends this event
  static constexpr int EmptyActorSpwan = 9133;    // event with the name and place of an empty place
  static constexpr int EmptyActorDelete = 9134;   // event with the name of an empty place
  static constexpr int OnLoginReturn = 9150;      // event with whether the account is new
  // Event of the answer to a web request, with the request's code, its success, the answer, and the
  // caller's own data.
  static constexpr int OnRecWebRequest = 9155;
  static constexpr int OnAppPause = 9156;  // event with whether the application is paused
  static constexpr int OnAppQuit = 9157;
  static constexpr int OnLoginFail = 9158;
  static constexpr int OnClickBtnReturn = 9159;
  static constexpr int OnRecDevToken = 9160;  // event with the device's token
  static constexpr int OnLoginRestoreFail = 9162;
  static constexpr int OnIosAttCB = 9163;
  static constexpr int GMEvent = 9200;        // the client never sends this event
  static constexpr int TweenFinish = 9300;    // event with the numbers of panel and group, as texts
  static constexpr int OnScreenScale = 9301;  // the client never sends this event
  static constexpr int CamReachLimitArea = 9302;
  static constexpr int MiniMapClick = 9410;        // event with the finger on the small map
  static constexpr int MiniMapDrag = 9411;         // event with the finger on the small map
  static constexpr int MiniMapDragEnd = 9412;      // event with the finger on the small map
  static constexpr int DownloadDLCFail = 9500;     // event with the label of the download
  static constexpr int DownloadDLCSuccess = 9501;  // event with the label of the download
  static constexpr int DownloadDLCProcess = 9502;  // event with a download's label and done share
  static constexpr int OnOrientationChange = 9550;
  static constexpr int OnPlayAudioLayer = 9551;     // event with the audio layer, whether it plays
  static constexpr int OnUButtonClickEvent = 9560;  // event with the name of the button
  // Event of a dive, with the camera's height, whether the dive begins, and whether it goes up.
  static constexpr int CamDiveEvent = 9561;
  // Event of a territory that is being placed, with whether it fits there.
  static constexpr int TerritoryPosValidChange = 9570;
  static constexpr int TerritoryBlockCalEnd = 9571;  // event with the number of inactive blocks
  static constexpr int SetMultiTouchEvent = 9580;
  static constexpr int OnYIMSDKLogin = 9600;  // event with whether the player is in, then an error
  static constexpr int OnYIMSDKJoinRoom = 9601;         // event with the error and the chat room
  static constexpr int OnYIMSDKRecMessage = 9602;       // event with the chat message
  static constexpr int OnYIMSDKGetContact = 9603;       // event with the player's contacts
  static constexpr int OnYIMSDKQueryHistoryMes = 9604;  // event with player, rest, messages
  static constexpr int OnYIMSDKDownLoad = 9605;         // event with the message and its file
  static constexpr int OnYIMSDKQueryRoomHisMesFromSer = 9606;  // event with error, room, rest, list
  // Event of a sent chat message, with its request, error and time, then whether, why and until
  // when the player is banned.
  static constexpr int OnYIMSDKSendMesStatus = 9607;
  // Event of a sent recording, with its request, error, file, seconds and time, then whether, why
  // and until when the player is banned.
  static constexpr int OnYIMSDKSendAudioStatus = 9608;
  // Event of a recording that was played, with the error and its file.
  static constexpr int OnYIMSDKPlayCompletion = 9609;
  // Event of a chat profile, with the player, and what he tells of himself.
  static constexpr int OnYIMSDKGetUserInfo = 9610;
  static constexpr int OnYIMSDKGetForbiddenSpeakInfo = 9611;   // event with error and bans
  static constexpr int OnYIMSDKAccusationResultNotify = 9612;  // event with accused, result, time
  static constexpr int OnYIMSDKBlockUser = 9613;  // event with the player, whether he is blocked
  static constexpr int OnYIMSDKGetBlockUsers = 9614;  // event with the blocked players
  static constexpr int OnYIMSDKLeaveRoom = 9615;      // event with the chat room
  static constexpr int OnYIMBlockUser = 9616;         // the client never sends this event
  static constexpr int ShootingGameEvent = 10000;  // event with its ShootingGameEventKey and values
  static constexpr int ShootingShowEvent = 10001;  // event with its ShootingShowEventKey and values
  static constexpr int ShootInitEvent = 10002;
  static constexpr int ShootExitEvent = 10003;
  static constexpr int ShootBulletTime = 10004;  // event with whether the slow motion begins
  // Event of a tap on a block of the endless land, with its index, and whether it is empty.
  static constexpr int OnClickEndlessBlock = 10101;
  static constexpr int OnChangeEndlessBlockLegion = 10102;  // event with the indices of both blocks
  // Event of a selection in the endless land, with whether a block is selected, and its index if
  // so.
  static constexpr int OnSelectEndlessBlockLegion = 10103;
  static constexpr int GameOverLoadEvent = 10104;
  static constexpr int GameFpsNormalEvent = 10105;
  static constexpr int ShootMazeClickTile = 10201;  // event with the maze, the touched tile or nil
  static constexpr int ShootMazeDrag = 10202;       // event with the maze, and pixels to the right
  static constexpr int ShootMazeDragStart = 10203;  // event with the maze
  static constexpr int ShootMazeDragEnd = 10204;    // event with the maze
  static constexpr int CardBeginTouch = 10250;  // event with the touched ground, and the card there
  // Event of a finger that moves over a battle of cards, with the touched ground, and the card
  // there or nil.
  static constexpr int CardDragingTouch = 10251;
  // Event of a finger that leaves a battle of cards, with the touched ground, and the card there or
  // nil.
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
