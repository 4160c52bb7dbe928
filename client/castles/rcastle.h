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

// Shows a castle: below its root stand the city, or the model that is shown in its place, effects,
// and the ground that the castle keeps free. Fingers hit the root. Many that show or hide at once
// do so over some frames.
class RCastle : public RActor {
 public:
  static constexpr int NoTile = -1;

  void Made() override;
  // Puts the castle below `Parent`, with a new root if the old one has gone with its scene.
  void StandInParent();
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void OnReceiveMsg(int message, const Args& ps) override;
  void LogicTransformPositionChange(engine::Vec3 postion) override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;

  // Shows all of the castle, worked out from what it is (rcastle_show.cpp). Each message and wish
  // that changes anything of that calls this, and so does each model that has come.
  void Show();
  // Takes over a new look, and answers whether more has changed than the size of models.
  bool Follow(const CastleLook& look);

  void SetVisible(bool isVisible) override;
  void SequenceShow();
  void SequenceHide();
  int CastleType() const;
  float GetBoxSize() const;  // how far around the castle fingers hit it
  void SetBuildingVisible(bool visible);

  // Whoever aims at the castle hears when it goes.
  void ResignDiableTarget(const Ref<ITargetDisAble>& target);
  void UnResignDiableTarget(const Ref<ITargetDisAble>& target);
  void ExcuteTargetDisAble();

  // What the rules wish to see (rcastle_wishes.cpp). First the ground that the castle keeps free,
  // red where it is in the way. Only the castle that is being placed shows it as its own.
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
  // Effects on the castle by their paths, each from its beginning.
  void PlayCastleEffect(const std::string& path, float scale, engine::Vec3 position,
                        engine::Quat rotation);
  void StopPlayEffect(const std::string& path);
  void PlaySkillEffect(const std::string& path, ParticleSkillType type);
  void StopSkillEffect(const std::string& path);

  int TileId = NoTile;   // tile that scenery leaves to the castle,
  float tileRadius = 0;  // radius around that tile, in which scenery leaves all tiles to the castle
  BOOST_DESCRIBE_CLASS(RCastle, (RActor), (TileId, tileRadius), (), ())

 private:
  // The ground that shows: around a castle that stands, or around the one that is being placed.
  DEFINE_NESTED_ENUM(Ground, None, Kept, Needed)

  void Tell(int event, const Args& values) const;
  void ShowCity();
  void ShowGround();
  Ground WhichGround() const;
  KeptGround::Shape ShapeOf(Ground ground) const;
  void OnGround();
  void ShowReach();

  Ref<LCastle> lCastle_;                // the castle that shows; stays until the next one
  Weak<engine::Transform> cityRoot_;    // parent of all that is the city
  Weak<engine::Transform> buildsRoot_;  // parent of the city's buildings
  Listeners<ITargetDisAble> targetDisAble_;

  CastleLook look_, cityLook_;  // what the castle follows, and what its city was told last
  // The city was hidden since it was told last, and the rules may have built in it.
  bool wasHidden_ = false;
  bool showsCity_ = true;
  StandInModel standIn_;  // model that stands for the city
  CastleEffects effects_;

  Weak<engine::SphereCollider> castleBc_;
  bool isTouchable_ = true;
  float reach_ = 0;  // how far fingers hit a castle that stands

  KeptGround keptGround_;
  Ground ground_ = Ground::None;
  bool isPlaced_ = false;  // the player carries the castle to its place
};

}  // namespace client
