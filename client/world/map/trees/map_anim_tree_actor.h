#pragma once
#include "client/presentation/baked/anim_type.h"
#include "client/world/map/trees/map_tree_actor.h"

namespace client {

class BakeRoleController;

// An animal of the world map. The rules hear when it shows, and lead it about near its place until
// they hear that it goes. What it does then goes on when its model changes.
class MapAnimTreeActor : public MapTreeActor {
 public:
  MapAnimTreeActor();

  void PlayIdle();
  void PlayWalk();
  void SetDir(engine::Vec3 dir);  // direction in which the animal walks

  void SetSpwanPosition(engine::Vec3 pos);
  engine::Vec3 GetSpwanPosition() const;
  float GetMoveRadius() const;  // how far the animal may go from its place

  void Start() override;
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void OnResLoaded() override;
  void LodUpdateVisible(bool isVisible) override;
  BOOST_DESCRIBE_CLASS(MapAnimTreeActor, (MapTreeActor), (), (), ())

 protected:
  void MoveShadow() override;

 private:
  void TakeRole();
  void Play(AnimType anim);

  Weak<BakeRoleController> role_;  // controller of the present model
  AnimType anim_ = AnimType::None;
  int hash_ = -1;  // number by which the rules know the animal
  engine::Vec3 spwanPos_;
  float radius_ = 0;
};

}  // namespace client
