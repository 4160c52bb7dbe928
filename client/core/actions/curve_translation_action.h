#pragma once
#include "client/core/actions/translation_action.h"
#include "engine/math/curve.h"

namespace client::GameAction {

// A straight move whose pace follows a curve.
class CurveTranslationAction : public TranslationAction {
 public:
  CurveTranslationAction();

  // Starts the move, if it has a curve.
  void Start() override;
  void DelayStart(float seconds) override;
  void Tick(float deltaTime) override;

  engine::Curve AnimCurve;  // the share of the way for a share of the time
  BOOST_DESCRIBE_CLASS(CurveTranslationAction, (TranslationAction), (AnimCurve), (), ())

 private:
  bool HasCurve() const;
};

}  // namespace client::GameAction
