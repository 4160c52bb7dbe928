#pragma once
#include <optional>
#include <vector>

#include "client/battle/armies/troop_target.h"
#include "client/core/game_define.h"
#include "client/presentation/timelines/particle_skill_action_mgr.h"
#include "client/scene/lactor.h"

namespace client {

class CityBuildingBuilder;
class CityWorkerManager;

// A castle of the world map, as the rules drive it: a player's city, or whatever else stands
// there for long. It has a city, tells its view by `GameDefine::MapMsg` what to show, and
// answers fingers.
class LCastle : public LActor {
 public:
  LCastle();
  explicit LCastle(int id);

  // What shows of the castle (lcastle.cpp). A model may stand for the whole city.
  bool isShowing() const { LUA_GET(isShowing, isShowing_); }
  void SetCastleVisible(bool visible);
  void SetCityBuildingVisible(bool visible);
  void SetReplaceModelVisible(const std::string& path, const std::string& colorStr, bool visible,
                              float modelScale, float rotateY);
  // Scales the model that stands for the castle, on top of its own scale.
  void SetReplaceModelScale(float scale);
  float ReplaceModelScale() const;  // the model's own scale times that of the camera's height
  void ScaleReplaceCastleByUid();   // sizes the model by the height of the camera
  void SetReplaceModelFilterEffect(bool show, engine::Color color);
  void PlayCastleEffect(const std::string& effectPath, float scale);
  void PlayCastleEffect(const std::string& effectPath, float scale, engine::Vec3 position,
                        engine::Quat rotation);
  void StopCastleEffect(const std::string& effectPath);
  void PlaySkillEffect(bool visible, const std::string& effectPath, ParticleSkillType type);
  void TransferCastle(const std::string& effectPath);  // the castle leaves for another place
  void TransferEndCastle(const std::string& effectPath);
  bool bTransfer() const;
  void bTransfer(bool leaves);
  void SetRealShadowEnable(bool enable);  // does nothing until the rules replace it

  // Where the castle stands, and how far it reaches for fingers and cameras.
  void ChangeCastlePos(engine::Vec2 newPos);
  // The castle's place in the world, also below an object of the rules.
  engine::Vec3 WorldPlace() const;
  void SetCurPosition(engine::Vec3 pos, bool isLogic) override;
  engine::Rect GetCastleRect();
  bool IsCastleInViewPort();
  bool IsInFog() const;
  bool IsCastleCenterInViewPort();  // whether the castle's middle is in view, with room around it
  void SetMainBuildingCollider(bool enable);
  void SetCastleBoxColliderSize(float size);

  // The castle's city, below this root (lcastle_city.cpp). Cells are those of the building grid.
  // Only players' cities have people and ways for them.
  void InitModuleManager(const Ref<engine::Transform>& cityRoot);
  Ref<CityBuildingBuilder> GetCityBuilder() const;
  Ref<CityWorkerManager> GetCityWorkerManager() const;
  void ChangeCastleCitySize(int citySpace);
  void RefreshCityGrid(int citySpace);
  std::vector<engine::Vec3> GetCityPath(int start, int end) const;
  engine::Vec3 GetWorldPosByIndex(int index) const;
  int GetIndexByWorldPos(engine::Vec3 worldPos) const;
  bool OnCheckCityCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> castActor) const;

  // The player carries the castle to another place (lcastle_touch.cpp). The rules hear whether it
  // may stand there.
  bool bPlacing() const;
  void bPlacing(bool isPlacing);
  void PlaceCastle();
  void RefreshPlaceCastle();
  void UpdatePlacingVaild();  // to be called when the ground at the castle's new place has changed

  // Fingers tap the castle, press it long, and drag troops out of it. The rules tell what is long.
  bool OnTouchBegin() override;
  bool OnTouchDrag(float deltaTime) override;
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;
  void TimeCheckShowLongTouch(bool isShow);
  // The army or castle under the finger that drags troops. The last one stays highlighted until the
  // next, or until ClearLastSelect.
  bool CheckSelectTarget(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle);
  void ClearLastSelect();
  void ResetState() override;

  void Tick(float deltaTime) override;
  void Disable() override;
  void Destroy() override;

  int64_t CastleId = 0;
  bool IsSelf = false;  // whether the castle is the player's own
  int CastleType = 0;   // the rules' own kind of castle
  Weak<engine::Transform> rootTrans;
  float cityScale = 1, cityBoxCollider = 1;
  bool bShowReplaceModel = false;
  bool bPlacingVaild = false;
  float collisionSize = 0;             // width of the ground kept free; 0 while that doesn't show
  bool castleCirclePlaceArena = true;  // whether the ground that the castle keeps free is round
  BOOST_DESCRIBE_CLASS(LCastle, (LActor),
                       (CastleId, IsSelf, CastleType, rootTrans, cityScale, cityBoxCollider,
                        bShowReplaceModel, bPlacingVaild, collisionSize, castleCirclePlaceArena),
                       (), ())

 private:
  void Tell(GameDefine::MapMsg message, const Args& values);
  void TellPlacing();
  bool CheckPlace();
  void DragToPlace(float deltaTime);
  void DragTroops(float deltaTime);
  void EndDrag();
  void ReleaseTroops(WorldRayTarget rayType, const Ref<LActor>& rayActor, engine::Vec3 clickPoint);

  // These fields stand together, since all of them are read of each castle whenever the camera
  // moves.
  bool isShowing_ = true;
  bool isPlacing_ = false, leaves_ = false;
  bool isBelowParent_ = false;  // the place counts from the castle's parent
  // Rectangle around the castle, worked out at the first question.
  std::optional<engine::Rect> castleRect_;

  Weak<engine::Transform> cityRoot_;
  Ref<CityBuildingBuilder> cityBuilder_;
  Ref<CityWorkerManager> cityWorkerMgr_;
  float replaceModelScale_ = 0;

  // The present touch of the castle
  bool isPressed_ = false;
  bool canDragTroops_ = false, dragsTroops_ = false;
  TroopTarget troops_;
  engine::Vec3 pressCamCenter_;  // the ground under the screen's centre when the touch began
  engine::Vec3 lastDragingPos_;  // the ground under the finger; zero beside it
  bool pointsAtFog_ = false;     // fog under the finger, where the carried castle can't follow
};

}  // namespace client
