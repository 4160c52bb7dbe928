#pragma once
#include "client/core/actions/action_base.h"
#include "engine/math/math.h"

namespace client::GameAction {

// A straight, even move between two points.
class TranslationAction : public ActionBase {
 public:
  TranslationAction();

  void Tick(float deltaTime) override;
  // Exchanges the two ends of the move.
  void Revert() override;
  engine::Vec3 Current() const;

  engine::Vec3 From, To, current;
  BOOST_DESCRIBE_CLASS(TranslationAction, (ActionBase), (From, To, current), (), ())

 protected:
  void Begin() override;
  // Takes the new place and tells the owner. At the end of the move the place is `To`.
  void MoveTo(const engine::Vec3& place, bool atEnd);
};

}  // namespace client::GameAction
