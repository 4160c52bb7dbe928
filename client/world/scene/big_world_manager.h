#pragma once
#include "client/core/manager_base.h"
#include "client/world/scene/lines/march_line_type.h"
#include "client/world/scene/world_scene_manager_base.h"

namespace engine {
class Camera;
class RenderTexture;
class Transform;
}  // namespace engine

namespace client {

class LCastle;
class UpdateHUDScreenPosGroup;
enum class ArmType;
enum class SelectType;

BOOST_DEFINE_ENUM_CLASS(ESceneType, None, BigWorld, SmallWorld, Shoot, CardGame)

BOOST_DEFINE_ENUM_CLASS(MapMode, None, Bigworld, Level, SmallWorld)

// The world scene as the rules and other subsystems see it. They enter and leave it here, and reach
// what is in it by short calls that hand on to its managers. Those that only the rules make, and
// whose values another manager takes as they are, stand in a table: big_world_manager_forwards.cpp.
class BigWorldManager : public ManagerBase<BigWorldManager> {
 public:
  // Scenes (big_world_manager.cpp). The present scene is to be left first. Each entry gets a
  // manager of its own, which stays the current one after the scene was left, until the next entry.
  // Cards and small worlds have none yet.
  void ChangeSceneManager(ESceneType sceneType);
  void ExitSceneManager();
  // Runs a module that is needed here, though the present scene hasn't got it. It ends with the
  // scene, and one that was needed between two scenes as the next one begins.
  void RunHere(const Ref<IModuel>& module);
  // The present scene's manager; none before any scene was chosen.
  Ref<WorldSceneManagerBase> GetCurSceneManager();
  void SendMsgToSceneMgr(int message, const Args& args);
  MapMode CurWorldMode() const;  // the present map mode; None outside the world scene
  bool IsInShootModel() const;   // whether this is the scene of the shooting mini-game
  void Destroy() override;

  // What the server's id of a map object says about its kind.
  int GetType(int64_t uniqueid) const;
  // Tells all shaders where the ground lies: far below while the rules show a scene of their own.
  void EnterScenceSetShader(bool isEnter, const std::string& name);
  // Whether the camera may shake: the player's choice. True without a camera.
  bool CanShakeCam() const;
  void CanShakeCam(bool can);

  // The map and what lies on it (big_world_manager_map.cpp).
  void SetMapBlockActorVisible(bool isVisible);
  void UnLoadLevel(int id);  // the one level that shows goes, whatever id is given
  engine::Vec3 GetMarkBandPos(int64_t markUid);
  // With `isUseLocalArmPath` the line follows the way that the army walks, if that begins near.
  void DrawPath(int64_t uid, const std::vector<engine::Vec2>& points, float yOffect,
                MarchLineType lineType, LineArrowType arrowType, float scale, float moveSpeed,
                bool isUseLocalArmPath, float escapleTime);
  void ClearPath(int64_t uid, MarchLineType match);
  // Registers elements of the user interface that follow what stands in the world.
  void RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& index);
  // Queued actions get one more frame's share now.
  void ForceExcuteActionSequeue();

  // Castles and the tutorial (big_world_manager_castles.cpp).
  Ref<LCastle> SpawnCastle(int64_t castleId, int tabId, engine::Vec3 pos, bool isSelf,
                           int castleType, const Ref<engine::Transform>& parent, float scale,
                           float colliderScale, float visiualRadius);
  void UpdateCastleBlock(int64_t castleId, engine::Vec3 pos, float visiualRadius);
  void DeleteCastle(int64_t castleId);
  void SetLongResult(int64_t castleId, bool isShowlong);  // a finger rests on the castle for long
  // Shows the ground that castles, armies and the map keep from others, or hides it.
  void ShowCastleCollider(bool visible);
  engine::Vec3 GetCastleWoldPos(int64_t castleId) const;
  engine::Vec2 GetCastleScreenPos(int64_t castleId) const;
  void RefreshAOIData();
  void BanGameBuildingLight(bool bBan);  // switches the buildings' lights off, or on again
  // Tells that something comes to this place. Does nothing until the rules replace it.
  void CheckMapLoaded(engine::Vec2 pos);
  void SetNewGuideFinish(bool finish);
  // The tutorial's characters. An unknown one does nothing.
  void SpwanGuideRole(int64_t uid, int modelid, engine::Vec3 position, float angleY, float scale);
  void PlayGuideRoleAnim(int64_t uid, int index);  // the index is an AnimType
  void GuideRoleMove(int64_t uid, const std::vector<engine::Vec3>& paths, float speed,
                     const Delegate<void()>& cb);

  // Armies (big_world_manager_armies.cpp). Directions lie on the ground; what names an unknown army
  // does nothing.
  void SpwanArmy(int64_t uid, int formatGroupId, int allCount, int lostSoldier, ArmType type,
                 engine::Vec3 pos, bool isMySelf, engine::Vec2 dir, bool isStealth,
                 const std::vector<int>& heroData, int weaponID,
                 const std::vector<int>& soldierRoleId, const std::vector<int>& soldierTypes,
                 const std::vector<int>& soldierRoleCount);
  void SpwanArmyByFormat(int64_t uid, int formatId, int allCount, int lostSoldier, ArmType type,
                         engine::Vec3 pos, bool isMySelf, engine::Vec2 dir, bool isStealth);
  void SpwanGatherArmy(int64_t uid, int formatGroupId, int allCount, int lostSoldier,
                       engine::Vec3 pos, bool isMySelf, engine::Vec2 dir, bool isStealth,
                       const std::vector<int>& roleID, const std::vector<int>& roleTypes,
                       const std::vector<int>& roleCount, const std::vector<int>& heroid,
                       int weaponID);
  void UpdateArm(int64_t uid, int formatGroupId, int allArmCount, int lostSoldier,
                 const std::vector<int>& heroid, int weaponID, const std::vector<int>& roleID,
                 const std::vector<int>& roleTypes, const std::vector<int>& roleCount);
  void UpdateGatherArm(int64_t uid, int formatGroupId, int allArmCount, int lostSoldier,
                       const std::vector<int>& roleID, const std::vector<int>& roleTypes,
                       const std::vector<int>& roleCount, const std::vector<int>& heroID,
                       int weaponID);
  void SetArmyPos(int64_t uid, engine::Vec2 pos, engine::Vec2 dir, float speed);
  void SetEndlessArmyPos(int64_t uid, engine::Vec3 pos);
  void SetCityWorldModel(bool cityStage);
  void DeleteArmy(int64_t uid, bool isAtOnce);
  bool IsExistArmy(int64_t uid) const;
  engine::Vec2 GetArmyPos(int64_t uid) const;
  engine::Vec3 GetArmyClientWorldPos(int64_t uid) const;
  engine::Vec2 GetArmyClientScreenPos(int64_t uid) const;
  engine::Vec2 GetArmyClientOffectScreenPos(int64_t uid, engine::Vec3 offect) const;
  engine::Vec2 GetArmBloodPresent(int64_t uid) const;
  bool IsContainSolierType(int64_t uid, int type, bool isOnly) const;
  float GetFlySoldierMaxHeight(int64_t uid) const;
  void SelectArmy(int64_t uid, int type);
  void SetArmyToAlert(int64_t uid);
  void SetArmyToWalk(int64_t uid);
  void PlayArmyAnmi(int64_t uid, int state);
  void SetArmStealth(int64_t uid);
  void SetArmUnStealth(int64_t uid);
  // Fights between armies and castles.
  void SpwanFight(int64_t uid, bool isArm, int64_t enemyUid, bool isEArm);
  void DeleteFight(int64_t uid);

  // Effects (big_world_manager_effects.cpp). The first ones go with armies.
  void SetMoveEffect(int64_t uid, const std::string& path);
  void ShowCommonEffect(int64_t uid, const std::string& path, float sacle, float time,
                        float angleY);
  void ShowEnmyEffect(int64_t uid, const std::string& path, float sacle, float time);
  void ShowArmLineEffect(int64_t uid, const std::string& path, float scale, int64_t tarUid,
                         float time, engine::Vec3 mOffset, engine::Vec3 tarOffset);
  void ShowArmPreEffect(int64_t uid, const std::string& path);
  void SetNotMoveEffect(int64_t uid, const std::string& path, float closeTime, engine::Vec2 pos);
  // Marks of what the player selects or aims at. A uid below 0 hides the mark.
  void ShowSlelectEffect(int64_t uid, SelectType type, const std::string& path, float scale);
  void HideTerrainEffect();  // hides the mark where a finger presses the ground

  // The camera (big_world_manager_camera.cpp). Without one, questions have neutral answers, and
  // moves do nothing.
  Ref<engine::Camera> GetCurMainCamera() const;
  engine::Vec2 GetCameraViewPortCenter() const;  // the ground under the screen's centre
  int GetCurrLodId() const;                      // band of camera heights; -1 before the first
  bool CheckInLevelMap() const;                  // whether the camera is over the endless land
  bool CheckServerPosInViewPort(engine::Vec2 pos) const;
  bool CheckWorldPosInViewPort(engine::Vec3 worldpos) const;

  // Moves by BigWorldInputManager, which tells what becomes of them.
  void MoveCameraToServerPos(engine::Vec2 pos, const Delegate<void()>& finishCb,
                             const Delegate<void()>& breakCb, bool isWaitAoi);
  void MoveCameraToWorldPos(engine::Vec3 worldPos, const Delegate<void()>& finishCb,
                            const Delegate<void()>& breakCb, bool isWaitAoi);
  void MoveCameraToHeight(float height, const Delegate<void()>& finishCb,
                          const Delegate<void()>& breakCb);
  // The camera follows an army.
  void MoveCameraToLegionNodeObject(int64_t uid, float damp, float height);
  // Moves by the camera's own controller.
  void StopMoveCamera();
  void MoveCameraToPosImmediate(engine::Vec3 pos, float height);
  void LockCameraPos(bool isLock);
  void FreezeCamMove(bool val);
  void SetCameraMoveTime(float time, float dis);
  // Limits the camera to the tutorial's part of the map, or not.
  void SetCameraViewArea(bool guide);
  void MoveCameraPosAndFov(float pos, engine::Vec3 targetPos, float duration1, float anglePos,
                           engine::Vec3 angle, float duration2, float fPos, float fov,
                           float duration3, const Delegate<void()>& moveFinishCb);
  void GuideMoveCameraInBigWorld(engine::Vec3 targetPos, engine::Vec3 angle, float fov,
                                 float duration, const Delegate<void()>& moveFinishCb);
  // Turns the camera around a place, in the tutorial's world only.
  void SetCameraRotateAround(engine::Vec3 center, engine::Vec3 axis, float angle, float duration,
                             const Delegate<void()>& finishCb);
  void ShakeCamera(float duration, float strength, int vibrato, const Delegate<void()>& fb);

  // Camera modes and what they draw (big_world_manager_modes.cpp). Each mode is left by the same
  // call, which goes back to the world.
  void ChangeEditorModel(bool enter, bool bRenderUI);
  void ChangePVEModel(bool enter);
  void ChangeGuideCamera(bool enter);
  void ChangeEndlessModel(bool enter, bool bRenderUI);
  void ChangeCardCamera(bool enter);
  void SetCardCamParam(engine::Vec3 centerPos, engine::Vec3 tarPos, float minHeight,
                       float maxHeight, float scaleSpeed);
  void SetCameraActive(bool visible, bool multiUITouchEnabled);
  void SetGuideShadowCameraVisible(bool enable);
  void SetGuideRenderPass(bool guide);  // does nothing until the rules replace it
  // Draws another place of the map into a texture, until that is cancelled.
  Ref<engine::RenderTexture> PreviewWorldMap(engine::Vec3 fodcusPos, engine::Vec2i resolution);
  void ChagnePreviewWorldMap(engine::Vec3 fodcusPos);
  void CancelPreviewWorldMap();

  // Ways, places and fingers (big_world_manager_touch.cpp). A way is given by its corners. It ends
  // where nobody gets any further, and is a straight line when one end lies beside the ground.
  std::vector<engine::Vec2> GetNavigationPath(engine::Vec2 start2Pos, engine::Vec2 end2Pos) const;
  float GetNavigationDistance(engine::Vec2 start2Pos, engine::Vec2 end2Pos) const;
  bool IsPosCanReach(engine::Vec2 start2Pos, engine::Vec2 end2Pos) const;
  engine::Vec3 CovertToWorldPos(engine::Vec2 pos) const;
  // Both places are zero without a camera.
  engine::Vec2 ConvertWorldPosToScreenPos(engine::Vec3 worldPos) const;
  engine::Vec3 GetTouchWorldPos() const;
  bool GetIsMulTouch() const;  // whether another finger has just come
  void ControlInputSystemTap(bool canOp);
  void ControlInputSystemScale(bool canOp);
  void ControlInputSystemDrag(bool canOp);
  void ControlUGUITap(bool canOp);  // does nothing
  // The world takes over an army that the player drags out of a list.
  void UIDragLegionToTerrian(int64_t uid);

  // These methods do nothing until the rules replace them.
  void LeaveGame();
  void InitalMap(engine::Vec2 playerPos);

  // Whether the quality level lets the camera shake, which the rules read.
  bool BigWorldShakeCam = true;
  BOOST_DESCRIBE_CLASS(BigWorldManager, (ManagerBase<BigWorldManager>), (BigWorldShakeCam), (), ())

 private:
  ESceneType curSceneType_ = ESceneType::None;
  Ref<WorldSceneManagerBase> curSceneMgr_;
  const Ref<WorldSceneManagerBase> betweenScenes_ = New<WorldSceneManagerBase>();
};

}  // namespace client
