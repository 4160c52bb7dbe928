#pragma once
#include <map>

#include "client/assets/held_asset.h"
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/battle/soldiers/timelines/particle_skill_action_mgr.h"
#include "client/core/collections/listeners.h"
#include "client/render/renderers/render_entity.h"
#include "client/scene/ractor.h"
#include "engine/assets/template.h"
#include "engine/motion/tween.h"
#include "engine/scene/physics.h"

namespace client {

class LCastle;

// Shows a castle: below its root stand the city, or the model that is shown in its place, effects, and the
// ground that the castle keeps free. Fingers hit the root. Many that show or hide at once do so over some
// frames.
class RCastle : public RActor {
 public:
  static constexpr int NoTile = -1;

  void Made() override;
  // Below `Parent`, with a new root if the old one has gone with its scene.
  void StandInParent();
  void Start() override;
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void OnReceiveMsg(int message, const Args& ps) override;
  void LogicTransformPositionChange(engine::Vec3 postion) override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;

  void SetVisible(bool isVisible) override;
  void SequenceShow();
  void SequenceHide();
  int CastleType() const;
  float GetBoxSize() const;  // how far fingers reach it
  void SetBuildingVisible(bool visible);

  // Who aims at it, and hears when it goes.
  void ResignDiableTarget(const Ref<ITargetDisAble>& target);
  void UnResignDiableTarget(const Ref<ITargetDisAble>& target);
  void ExcuteTargetDisAble();

  // The ground that it keeps free, red where it is in the way (rcastle_arena.cpp). Only the castle that is
  // being placed shows it as its own.
  void ShowCastleCollisionArena(bool visible);
  void ShowCastlePlaceArena(bool visible);
  void ShowCollisionState(bool vaild);

  // The model in place of the city, which may have a rim that glows, and effects by their paths
  // (rcastle_models.cpp).
  void PlaceReplaceModel(const std::string& path, engine::Color color, bool show, float scale,
                         float rotateY);
  void ScaleReplaceModel(float scale);
  void SetReplaceModelVisible(bool visible);
  void SetShowFilterEffect(bool show, engine::Color color);
  void ShowCityFilterEffect(bool show);
  void PlayCastleEffect(const std::string& path, float scale, engine::Vec3 position,
                        engine::Quat rotation);
  void StopPlayEffect(const std::string& path);
  void PlaySkillEffect(const std::string& path, ParticleSkillType type);
  void StopSkillEffect(const std::string& path);

  int TileId = NoTile;   // that scenery leaves to it,
  float tileRadius = 0;  // with all around it
  BOOST_DESCRIBE_CLASS(RCastle, (RActor), (TileId, tileRadius), (), ())

 private:
  struct Effect {
    HeldAsset asset;
    Weak<engine::SceneObject> object;  // none while it loads
  };
  using Model = Ref<engine::Template>;

  void ReadyCollider();
  void Tell(int event, const Args& values) const;
  void ShowArena(float size, float scale, bool isCircle);
  void MakeArena(const Model& model);
  void ShowReplaceModel(bool show, engine::Color color);
  void ForgetReplaceModel();
  void PlaceEffect(const Ref<engine::SceneObject>& effect, float scale, engine::Vec3 position,
                   engine::Quat rotation);

  Ref<LCastle> lCastle_;                // stays until the next one
  Weak<engine::Transform> cityRoot_;    // of all that is the city
  Weak<engine::Transform> buildsRoot_;  // of its layout
  Weak<engine::SphereCollider> castleBc_;
  Listeners<ITargetDisAble> targetDisAble_;

  HeldAsset arenaAsset_;
  Weak<engine::Transform> castleArena_;
  engine::Color vaildArenaColor_ = engine::Color::white;
  bool bShowCollisionArena_ = false, bShowPlaceArena_ = false;

  HeldAsset replaceAsset_;
  std::string replaceModelPath_;
  Weak<engine::Transform> replaceTrans_;
  Ref<RenderEntity> modelRender_;
  Ref<engine::Tween> filterTween_;
  bool bShowFilterEffect_ = false;
  engine::Color filterColor_ = engine::Color::white;

  std::map<std::string, Effect> effects_;
};

}  // namespace client
