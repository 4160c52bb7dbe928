#pragma once
#include "client/assets/held_asset.h"
#include "client/scene/actor.h"
#include "client/shooter/script/shoot_item.h"

namespace engine {
class Template;
class Transform;
}  // namespace engine

namespace client::Vorn::ShootingGame {

// Something small that an enemy leaves behind. It lands, waits, and flies to the player when he
// comes near.
class ShootPower : public Actor {
 public:
  void SetData(const Ref<engine::Transform>& root, engine::Vec3 origionPos, engine::Vec3 dropPos,
               const Ref<ShootItem>& item);
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void LoadModel();
  void DoDropMove();
  void DoFollowMove();
  void DoUpdate(float deltaTime);
  void StartPickUp();
  void ShowAtOnce();  // doesn't wait until the drop has landed

  std::string modelPath;
  Ref<ShootItem> shootItem;
  BOOST_DESCRIBE_CLASS(ShootPower, (Actor), (modelPath, shootItem), (), ())

 private:
  bool OnModel(const Ref<engine::Template>& model);

  Weak<engine::Transform> root_, transform_;
  HeldAsset model_;
  engine::Vec3 dropPos_, originPos_;
  float scale_ = 1;
  bool showsAtOnce_ = false;
  bool isMoving_ = false;       // the power point flies to the player
  float lain_ = 0, flown_ = 0;  // seconds since the power point fell, and since it began to fly
};

}  // namespace client::Vorn::ShootingGame
