#pragma once
#include "client/core/actions/translation_action.h"

namespace client::GameAction {

// A move along an arc that bends upwards.
class STranslationAction : public TranslationAction {
 public:
  STranslationAction();

  void Tick(float deltaTime) override;
  // Lays the arc through both ends of the way. A revert shows from the next start on.
  void CalculatePoints();

  engine::Vec3 dir1, dir2;  // the directions from the arc's centre to its two ends
  engine::Vec3 center;
  BOOST_DESCRIBE_CLASS(STranslationAction, (TranslationAction), (dir1, dir2, center), (), ())

 protected:
  void Begin() override;
};

}  // namespace client::GameAction
