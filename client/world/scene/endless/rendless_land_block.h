#pragma once
#include "client/scene/ractor.h"
#include "client/scene/worn.h"
#include "client/world/scene/endless/lendless_land_block.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/physics.h"

namespace client {

// Shows a block of the endless land by three markers: it can take a legion, it is taken, it
// is selected. The last one follows the finger, green where the legion may be dropped and
// red elsewhere.
class REndlessLandBlock : public RActor {
 public:
  void Made() override;
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  // The message is a GameDefine::EndlessMsg.
  void OnReceiveMsg(int message, const Args& ps) override;

  // Shows the block's state, also when the player has got, or lost, the most legions.
  void ShowState();
  void ChangeSelectValid(bool valid);
  void Reset();

  static constexpr engine::Color greenRulerColor{0, 1, 0, 0.6f}, redRulerColor{1, 0, 0, 0.6f};
  BOOST_DESCRIBE_CLASS(REndlessLandBlock, (RActor), (greenRulerColor, redRulerColor), (), ())

 private:
  void TakeModel();
  void ShowDrag(engine::Vec3 point);
  bool HasOwnLegion() const;

  Ref<LEndlessLandBlock> block_;  // the block that shows; stays until the next one
  Worn model_;
  Weak<engine::BoxCollider> boxCollider_;
  Weak<engine::Transform> transform_;  // place of the model
  Weak<engine::Transform> addTrans_, hadTrans_, selectTrans_;
  Weak<engine::MeshRenderer> ruler_;  // ruler around the selected block
  bool valid_ = false;
};

}  // namespace client
