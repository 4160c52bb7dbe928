#pragma once
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/castles/castle_effects.h"
#include "client/castles/castle_look.h"
#include "client/castles/stand_in_model.h"
#include "client/core/collections/listeners.h"
#include "client/scene/ractor.h"
#include "client/world/scene/kept_ground.h"
#include "engine/base/describe.h"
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
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void OnReceiveMsg(int message, const Args& ps) override;
  void LogicTransformPositionChange(engine::Vec3 postion) override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;

  // All that shows of it, worked out from what it is (rcastle_show.cpp). Each message and wish that changes
  // anything of that calls this, and so does each model that has come.
  void Show();
  // Answers whether more has changed than the size of models.
  bool Follow(const CastleLook& look);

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

  // Wishes (rcastle_wishes.cpp). The ground that it keeps free, red where it is in the way. Only the castle that is
  // being placed shows it as its own.
  void ShowCastleCollisionArena(bool visible);
  void ShowCastlePlaceArena(bool visible);
  void ShowCollisionState(bool vaild);
  // The model in place of the city, with a rim that may glow.
  void PlaceReplaceModel(const std::string& path, engine::Color color, bool show, float scale,
                         float rotateY);
  void ScaleReplaceModel(float scale);
  void SetReplaceModelVisible(bool visible);
  void SetShowFilterEffect(bool show, engine::Color color);
  void ShowCityFilterEffect(bool show);
  // Effects by their paths, each from its beginning.
  void PlayCastleEffect(const std::string& path, float scale, engine::Vec3 position,
                        engine::Quat rotation);
  void StopPlayEffect(const std::string& path);
  void PlaySkillEffect(const std::string& path, ParticleSkillType type);
  void StopSkillEffect(const std::string& path);

  int TileId = NoTile;   // that scenery leaves to it,
  float tileRadius = 0;  // with all around it
  BOOST_DESCRIBE_CLASS(RCastle, (RActor), (TileId, tileRadius), (), ())

 private:
  // Around a castle that stands, and around the one that is being placed.
  DEFINE_NESTED_ENUM(Ground, None, Kept, Needed)

  void Tell(int event, const Args& values) const;
  void ShowCity();
  void ShowGround();
  Ground WhichGround() const;
  KeptGround::Shape ShapeOf(Ground ground) const;
  void OnGround();
  void ShowReach();

  Ref<LCastle> lCastle_;                // stays until the next one
  Weak<engine::Transform> cityRoot_;    // of all that is the city
  Weak<engine::Transform> buildsRoot_;  // of its layout
  Listeners<ITargetDisAble> targetDisAble_;

  CastleLook look_, cityLook_;  // what it follows, and what its city was told last
  bool wasHidden_ = false;      // since then, and the rules may have built in that city
  bool showsCity_ = true;
  StandInModel standIn_;  // for the city
  CastleEffects effects_;

  Weak<engine::SphereCollider> castleBc_;
  bool isTouchable_ = true;
  float reach_ = 0;  // of fingers, while it stands

  KeptGround keptGround_;
  Ground ground_ = Ground::None;
  bool isPlaced_ = false;  // the player carries it to its place
};

}  // namespace client
